#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"
#include "framework/core/OrderedMap.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/view/content/ContentAccessor.h"

/// An image and the key of its element set. `T` is a shared pointer; null means no image.
template <class T>
struct ElementKeyImage {
  std::string Key;
  T Image;

  void Describe(Fields& fields) {
    fields("Key", Key);
    fields("Image", Image);
  }
};

/// Images for the element sets of one category, in the order in which they were added.
template <class T>
class ElementSetImageAssociativity {
 public:
  /// The first entry of a key determines its position. Later entries only replace the image, unless theirs is
  /// null.
  void AddImage(const ElementSet& set, const ElementKeyImage<T>& entry) {
    T* known = Images.Find(set);
    if (!known) {
      Images.Set(set, entry.Image);
    } else if (entry.Image) {
      *known = entry.Image;
    }
  }
  /// Images of this set and of all more specific ones.
  std::vector<T> GetAllChildSprites(const ElementSet& set) const {
    std::vector<T> images;
    for (const auto& [known, image] : Images) {
      if (image && set.ContainsSet(known)) images.push_back(image);
    }
    return images;
  }
  /// Image of the set itself or, without one, of the last listed set that contains it. Null if there is none.
  T GetClosestSprite(const ElementSet& set) const {
    if (const T* exact = Images.Find(set); exact && *exact) return *exact;
    T closest{};
    for (const auto& [known, image] : Images) {
      if (image && known.ContainsSet(set)) closest = image;
    }
    return closest;
  }

  OrderedMap<ElementSet, T> Images;
};

/// Finds images by an element's id and variants. Falls back to more general entries.
template <class T>
class CellElementContent : public PrefabContent {
 public:
  using Associations = OrderedMap<std::string, ElementSetImageAssociativity<T>>;

  bool IsDataAvailable() const override { return _isBuilt; }
  void ReloadSets() override {
    _isBuilt = false;
    GetContent();
  }
  virtual std::vector<ElementKeyImage<T>> GetAvailableSerializedImageSets() const = 0;
  virtual void RemoveKeyFromSerializedData(const std::string& key) = 0;
  virtual void AddToSerializedData(const ElementKeyImage<T>& entry) = 0;

  /// Images by category.
  Associations& GetContent() {
    if (_isBuilt) return _content;
    _content.Clear();
    _isBuilt = true;
    for (const auto& entry : GetAvailableSerializedImageSets()) {
      const ElementSet set = ElementSet::MakeFromKey(entry.Key);
      _content[set.GetCategory()].AddImage(set, entry);
    }
    return _content;
  }
  void DeleteElement(const std::string& key) { DeleteElement(ElementSet::MakeFromKey(key)); }
  void DeleteElement(const ElementSet& set) {
    RemoveKeyFromSerializedData(set.GetKey());
    if (auto* category = GetContent().Find(set.GetCategory())) category->Images.Remove(set);
  }
  void AddVariant(const std::string& key, T image) {
    DeleteElement(key);
    AddToSerializedData({key, image});
    const ElementSet set = ElementSet::MakeFromKey(key);
    GetContent()[set.GetCategory()].Images.Set(set, std::move(image));
  }
  T GetSpriteForElement(const CellElement& element, bool allowParentSets = true) {
    return GetSpriteForElementSet(ElementSet(element), allowParentSets);
  }
  /// Returns null if nothing matches, or if the exact set is listed without an image.
  T GetSpriteForElementSet(const ElementSet& set, bool allowParentSets = true) {
    const auto* category = GetContent().Find(set.GetCategory());
    if (!category) return {};
    if (const T* exact = category->Images.Find(set)) return *exact;
    return allowParentSets ? category->GetClosestSprite(set) : T{};
  }
  std::vector<T> GetAllSpritesForElement(const ElementSet& set) {
    std::vector<T> images;
    for (const auto& [name, category] : GetContent()) {
      for (T& image : category.GetAllChildSprites(set)) images.push_back(std::move(image));
    }
    return images;
  }

 private:
  Associations _content;
  bool _isBuilt = false;
};

using ElementSprite = std::shared_ptr<Sprite>;

/// Sprites by element set, from "Sets" in the template.
class SpriteCellElementContent : public CellElementContent<ElementSprite> {
 public:
  std::vector<ElementKeyImage<ElementSprite>> Sets;

  void Describe(Fields& fields) override { fields("Sets", Sets); }
  void LoadInstance() override {}
  std::vector<ElementKeyImage<ElementSprite>> GetAvailableSerializedImageSets() const override {
    return Sets;
  }
  void RemoveKeyFromSerializedData(const std::string& key) override;
  void AddToSerializedData(const ElementKeyImage<ElementSprite>& entry) override { Sets.push_back(entry); }
};

/// Pictures of the board's elements.
class DisplayCellElementContent : public SpriteCellElementContent {
 public:
  static constexpr const char* ClassName = "DisplayCellElementContent";
};

/// Icons of element sets for the HUD and popups.
class ElementPresetIconContent : public SpriteCellElementContent {
 public:
  static constexpr const char* ClassName = "ElementPresetIconContent";
};
