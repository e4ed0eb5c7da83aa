/*
 * Keeps the first living instance across scenes and destroys the objects of later ones.
 */
#include "engine/utilities/PersistantBehaviour.h"

#include "engine/core/EngineObject.h"

void PersistantBehaviour::OnCreate() {
  if (_instance) {
    Object().Destroy();
    return;
  }
  _instance = this;
  Object().KeepAcrossScenes();
}
