#pragma once

#include <regex>

#include "engine/core/Engine.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "presentation/views/ToolTip.h"

/// The texts in sight that a player can't read: they leave the screen or their place, or nobody has written
/// them.
inline std::vector<std::string> FindLostTexts(const Engine& game) {
  static const std::regex placeholder(R"(\$\$|\{\d|[A-Za-z]+_[A-Za-z_]+)");
  constexpr float margin = 4;
  std::vector<std::string> lost;
  for (Label* label : game.FindComponents<Label>()) {
    const std::string text = TextLayout::Plain(label->Text);
    // What a list hides can be rolled into sight.
    const EngineObject& place = label->Object();
    const bool isRolled = place.GetComponentInParent<ScrollView>() && !place.GetComponentInParent<ToolTip>();
    if (text.empty() || isRolled) continue;
    float alpha = label->Color.A;
    const EngineObject* screen = nullptr;
    for (const EngineObject* object = &label->Object(); object && object->GetRect();
         object = object->Parent()) {
      screen = object;
      if (const auto* group = object->GetComponent<UiGroup>()) alpha *= group->Alpha;
    }
    if (alpha < 0.5f || !screen) continue;
    const Rect limits = screen->GetRect()->WorldRect(), box = label->GetRect()->LocalRect();
    const float unit = screen->GetTransform().WorldScale().X;
    std::string fault = std::regex_search(text, placeholder) ? "isn't written" : "";
    for (const TextLayout::Letter& letter : label->Letters()) {
      if (!letter.IsVisible) continue;
      for (const Vec2 corner : letter.Corners) {
        const Vec2 seen = label->GetTransform().ToWorld().Apply(corner);
        if (seen.X < limits.X - unit || seen.X > limits.Right() + unit || seen.Y < limits.Y - unit ||
            seen.Y > limits.Top() + unit)
          fault = "leaves the screen";
        else if (corner.X < box.X - margin || corner.X > box.Right() + margin)
          fault = "leaves its place";
      }
    }
    if (!fault.empty()) lost.push_back(fmt::format("{} {}: {}", label->Object().Path(), fault, text));
  }
  return lost;
}

/// Slim, as most are, nearly square, and broad.
inline constexpr Vec2 WindowShapes[] = {{400, 900}, {360, 640}, {768, 1024}, {1920, 1080}};
