/*
 * Defines the vocabulary of element animations: which ones exist, which states choose a variant of
 * them, and how they compete. Each enum has a table of names beside it, in the same order as the
 * enumerators, so that content can use text where the code uses values. The rules are pure
 * functions of one animation and hold no state; the code that plays animations has to ask them and
 * act on the answers.
 */
#pragma once

#include "framework/core/Fields.h"

/// Animations that elements of the board can play. Content refers to them by name.
enum class ElementAnimationOptions {
  None,
  Idle,
  Clear,
  Wave,
  Select,
  HopBig,
  HopSmall,
  HopUp,
  HopAffected,
  Delivery,
  Release,
  Form,
  FormVariant,
  Cascade,
  Turn,
  FlipperFullToEmpty,
  FlipperEmptyToFull,
  Activate,
  ActivateVariant,
  ShuffleIn,
  ShuffleOut,
  Glow,
  Sleep,
  Waiting,
  Exit,
  Enter,
  Combo
};

// The table is parallel to the enum: Select has the value 4 and Names[4] is "Select". A new
// animation needs an entry at the same place in both lists, otherwise the names after it shift.
template <>
struct EnumNames<ElementAnimationOptions> {
  static constexpr const char* Names[] = {"None",
                                          "Idle",
                                          "Clear",
                                          "Wave",
                                          "Select",
                                          "HopBig",
                                          "HopSmall",
                                          "HopUp",
                                          "HopAffected",
                                          "Delivery",
                                          "Release",
                                          "Form",
                                          "FormVariant",
                                          "Cascade",
                                          "Turn",
                                          "FlipperFullToEmpty",
                                          "FlipperEmptyToFull",
                                          "Activate",
                                          "ActivateVariant",
                                          "ShuffleIn",
                                          "ShuffleOut",
                                          "Glow",
                                          "Sleep",
                                          "Waiting",
                                          "Exit",
                                          "Enter",
                                          "Combo"};
};

/// State of an element that selects a variant of its animations: number of layers, direction.
enum class ElementStateOptions {
  // The values aren't contiguous for layers: Layer4 is 5, but Layer5 is 10, because the directions
  // lie between them. Adding a layer count to Layer0 therefore works up to Layer4 and no further.
  None,
  Layer0,
  Layer1,
  Layer2,
  Layer3,
  Layer4,
  Up,
  Left,
  Right,
  Down,
  Layer5,
  Layer6,
  Layer7,
  Layer8
};

template <>
struct EnumNames<ElementStateOptions> {
  static constexpr const char* Names[] = {"None", "Layer0", "Layer1", "Layer2", "Layer3", "Layer4", "Up",
                                          "Left", "Right",  "Down",   "Layer5", "Layer6", "Layer7", "Layer8"};
};

/// Priorities of animations, and which ones may interrupt others.
struct ElementAnimationRules {
  using Options = ElementAnimationOptions;
  /// If several idle animations are active, the one with the highest priority is shown.
  static int GetPriority(Options animation) {
    // With Wave, Sleep and Cascade active at once, Cascade wins with 3 against 2 and 1. Sleep and
    // Waiting tie at 2, and animations without a case, such as Idle, get 0.
    switch (animation) {
      case Options::Wave:
        return 1;
      case Options::Sleep:
      case Options::Waiting:
        return 2;
      case Options::Cascade:
        return 3;
      default:
        return 0;
    }
  }
  static bool DoesInterrupt(Options animation) { return animation != Options::HopBig; }
  static bool DoesBlock(Options animation) {
    return animation == Options::Activate || animation == Options::ActivateVariant ||
           animation == Options::Turn;
  }
  // The three rules are independent of each other. Turn both blocks and queues, while HopBig
  // neither interrupts nor queues.
  static bool DoesQueue(Options animation) {
    return animation != Options::Activate && animation != Options::ActivateVariant &&
           animation != Options::HopBig;
  }
};
