#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/content/ContentFiles.h"
#include "validation/ContentProblems.h"

class LiveOpsEventProfile;

/// Checks whether the store's files, which refer to each other, fit together.
class StoreCheck {
 public:
  struct Part {
    /// The event's file if an event replaces the content.
    std::string File;
    /// Place of the content in the file. Empty for the whole file.
    std::string Place;
    /// Null if the file can't be read.
    std::shared_ptr<const Describable> Content;
  };
  /// By content key.
  using Store = OrderedMap<std::string, Part>;
  struct Fault {
    std::string File, Reason;
    bool operator==(const Fault&) const = default;
  };

  /// files: content with the bundle; shipped: without it.
  StoreCheck(const ContentFiles::Source& files, const ContentFiles::Source& shipped);

  void Check(ContentProblems& problems) const;
  /// Finds the faults that only exist during the event, since its Variables replace parts of the store.
  /// path: the event's file.
  void CheckDuring(const LiveOpsEventProfile& event, const std::string& path,
                   ContentProblems& problems) const;

 private:
  const Store _store, _shipped;
  const std::vector<Fault> _faults;
};
