#pragma once

#include <filesystem>
#include <string>

/// Offers content to all games that share an online folder. For designers, by `tools/make-bundle`.
class BundlePublisher {
 public:
  explicit BundlePublisher(const std::filesystem::path& onlineFolder);

  /// Packs the files of a folder that is laid out as the game's data folder. They take the place of what this
  /// bundle had before. Throws when there is nothing in it or something can't be written.
  void Publish(const std::string& name, const std::filesystem::path& files, int priority = 0) const;
  /// The games drop it, and go back to what they were shipped with.
  void Withdraw(const std::string& name) const;

 private:
  std::filesystem::path _folder;
};
