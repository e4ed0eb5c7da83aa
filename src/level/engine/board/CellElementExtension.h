#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/ElementTag.h"

class BoardCommunicator;
class CellElementExtensionProfile;
class IElementCreator;

/// State and behaviour shared by several kinds of elements, such as layers or a contained element. Owned by
/// its element, which has at most one of each class.
class CellElementExtension {
 public:
  KIND_ROOT(CellElementExtension)
  virtual ~CellElementExtension() = default;

  virtual std::unique_ptr<CellElementExtension> Make() const = 0;
  virtual std::unique_ptr<CellElementExtension> Copy() const;
  virtual void ImportVariants(const VariantMap& variants) {}
  virtual void ExportVariants(VariantMap& variants) const {}
  virtual void LoadConfig(const ElementConfiguration& config) {}
  virtual std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const;
  virtual void LinkBoard(BoardLayout& board) {}
  virtual void UnLinkBoard(BoardLayout& board) {}
  virtual void DoSpawn(BoardCommunicator& board) {}
  virtual std::vector<CellElement*> GetContainedElements() const { return {}; }
  virtual void ImportProfile(const CellElementExtensionProfile& profile, IElementCreator& creator) {}
  /// Null if the extension stores no data except variants.
  virtual std::shared_ptr<CellElementExtensionProfile> ExportProfile() const { return nullptr; }

  void AppendId(std::string_view id) { ExtensionId.append("_").append(id); }

  std::string ExtensionId = "extension";
  CellElement* Element = nullptr;
};

/// Put this into the public part of a concrete extension.
#define ELEMENT_EXTENSION(Class, BaseClass)                     \
  KIND(Class, BaseClass)                                        \
  std::unique_ptr<CellElementExtension> Make() const override { \
    return std::make_unique<Class>();                           \
  }
