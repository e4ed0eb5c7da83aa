#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/BoardElement.h"
#include "level/engine/session/ComponentFactory.h"

/// Prototypes of board elements, by element id. Each copy gets a random short id.
class BoardElementFactory : public ComponentFactory<BoardElement> {
 public:
  std::string GetComponentId(const BoardElement& element) const override { return element.ElementId; }
  std::shared_ptr<BoardElement> CreateCopiedComponent(const BoardElement& element) const override;
  std::vector<std::shared_ptr<BoardElement>> GetAllElements() const { return EligibleComponents.Values(); }
  std::vector<std::string> GetAllPossibleElementIds() const;
};
