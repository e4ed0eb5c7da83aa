#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Kind.h"

class BoardLayout;
class CellElement;
class ElementConfiguration;

/// Names of variants and their values, as level files give them.
using VariantMap = OrderedMap<std::string, AnyValue>;

/// A name that is there already is an error.
void AddVariant(VariantMap& variants, const std::string& name, AnyValue value);
/// The value as variant ids show it.
std::string VariantText(const AnyValue& value);
/// The value as a whole number; a text that is none throws.
int VariantNumber(const AnyValue& value);

/// What an element can do (as one of its ability tags) or takes away from the elements below it in its cell
/// (as one of its blocking tags). Rules look tags up by class. Owned by its element.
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
  /// One element for each variant that this tag distinguishes.
  virtual std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const;

  /// Whether an element on that layer may have this ability. A blocking tag isn't asked.
  virtual bool CanBeAddedToLayer(const Kind& layer) const { return true; }

  CellElement* Element = nullptr;
  /// As a blocking tag: acts on every layer of the cell, not only on the lower ones.
  bool DoesBlockAllLayers = false;
};

/// In the public part of a concrete tag: its class and how to make a fresh one.
#define ELEMENT_TAG(Class, BaseClass)                 \
  KIND(Class, BaseClass)                              \
  std::unique_ptr<ElementTag> Make() const override { \
    return std::make_unique<Class>();                 \
  }
