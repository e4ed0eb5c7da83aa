#pragma once

#include <string>
#include <vector>

#include "engine/core/Geometry.h"

class Button;
class Engine;
class EngineObject;
class Label;

/// A visible text with its bounds on the screen.
class SeenText {
 public:
  explicit SeenText(Label& label);

  std::string FindFault() const;
  bool LeavesScreen() const;
  /// Whether the bounds of both texts overlap. False for tooltips and for texts on different canvases,
  /// because opaque backgrounds separate them.
  bool Covers(const SeenText& other) const;
  std::string Describe() const;

  bool IsSeen = false;
  /// Bounds of the glyphs in world coordinates.
  Rect Place;

 private:
  void Measure();
  bool IsWithin(const Rect& limits, float units) const;
  /// The button that contains this text. Null for the text of a badge and for a caption below its button.
  const Button* FindButton() const;

  Label& _label;
  std::string _text;
  const EngineObject* _screen = nullptr;
  Vec2 _low, _high;
  float _size = 1000;
  bool _isBroken = false, _isCut = false, _isTip = false;
};

/// Describes each visible text that can't be read, for example because it is cut off, too small or covered by
/// another text.
std::vector<std::string> FindLostTexts(const Engine& game);

/// Whether the regular expression matches the whole text. Not inline, since std::regex compiles slowly.
bool MatchesPattern(const std::string& text, const std::string& pattern);

/// Phones with different aspect ratios, a tablet and a desktop window.
inline constexpr Vec2 WindowShapes[] = {{400, 900}, {360, 640}, {400, 1000}, {768, 1024}, {1920, 1080}};
