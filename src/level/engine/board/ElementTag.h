#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Kind.h"

class BoardLayout;
class CellElement;
class ElementConfiguration;

/// Values of an element's variants by name, as in level files.
using VariantMap = OrderedMap<std::string, AnyValue>;

/// Throws if the name exists.
void AddVariant(VariantMap& variants, const std::string& name, AnyValue value);
/// The value as text, as used in variant ids.
std::string VariantText(const AnyValue& value);
/// The value as an integer. Throws for text that doesn't begin with a number.
int VariantNumber(const AnyValue& value);

/// An ability of an element (ability tag), or an ability that the element takes away from other elements in
/// its cell (blocking tag). Rules find tags by class. Owned by its element.
class ElementTag {
 public:
  KIND_ROOT(ElementTag)
  virtual ~ElementTag() = default;

  virtual std::unique_ptr<ElementTag> Make() const = 0;
  virtual std::unique_ptr<ElementTag> Copy() const;
  virtual void ImportVariants(const VariantMap& variants) {}
  virtual void ExportVariants(VariantMap& variants) const {}
  virtual void LoadConfig(const ElementConfiguration& config) {}
  virtual void LinkBoard(BoardLayout& board) {}
  virtual void UnLinkBoard(BoardLayout& board) {}
  /// Returns one element for each variant that this tag distinguishes.
  virtual std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const;

  /// Whether elements on this layer may have the ability. Not used for blocking tags.
  virtual bool CanBeAddedToLayer(const Kind& layer) const { return true; }

  CellElement* Element = nullptr;
  /// For blocking tags: affects all layers of the cell, not only lower ones.
  bool DoesBlockAllLayers = false;
};

/// Put this into the public part of a concrete tag.
#define ELEMENT_TAG(Class, BaseClass)                 \
  KIND(Class, BaseClass)                              \
  std::unique_ptr<ElementTag> Make() const override { \
    return std::make_unique<Class>();                 \
  }
