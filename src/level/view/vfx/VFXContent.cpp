/*
 * Loads the effect catalogue when the component is created and plays effects from it by key. Load
 * indexes the entries, builds pools for templates that want them and prepares the tint colours.
 * PlayVfx then finds the entry, gets views through GetVfx, from a pool or newly created, and
 * starts them. A pooled view goes back to its pool when it ends, instead of being destroyed.
 */
#include "level/view/vfx/VFXContent.h"

#include "context/Debugging.h"
#include "context/StepTimes.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/EngineObjectPool.h"
#include "framework/core/Log.h"
#include "level/engine/board/BoardLayout.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/vfx/VFXView.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

const Logger logger("VFXContent");

bool IsSwitchedOff() {
  return KQConstants::Debugging::IsUsingPersistantOption(KQConstants::Debugging::DisableEngineVFX);
}

}  // namespace

void VFXInfo::Describe(Fields& fields) {
  fields("Id", Id);
  fields("MainVfx", MainVfx);
  fields("SubVfx", SubVfx);
}

void VFXContent::Describe(Fields& fields) {
  fields("VFXTintColorsForElements", VFXTintColorsForElements);
  fields("VFXPrefabs", VFXPrefabs);
}

void VFXContent::OnCreate() {
  StepTimes::Report("VFXCONTENT | Awake");
  _instance = this;
  StepTimes::Report("VFXCONTENT | Will Load");
  Load();
  StepTimes::Report("VFXCONTENT | Did Load");
}

void VFXContent::OnFirstFrame() {
  StepTimes::Report("VFXCONTENT | Start");
}

void VFXContent::OnDestroy() {
  // Leaves the instance alone if another catalogue has registered itself in the meantime.
  if (_instance == this) _instance = nullptr;
}

void VFXContent::Load() {
  // The option is read here and again in PlayVfx. If it was on during loading, turning it off
  // later brings nothing back, as the catalogue and the colours stay empty.
  if (IsSwitchedOff()) return;
  for (const VFXInfo& info : VFXPrefabs) {
    if (_data.Contains(info.Id)) {
      logger.Error("two effects have the key {}", info.Id);
      continue;
    }
    SetupPrefab(info.MainVfx);
    for (const auto& companion : info.SubVfx) SetupPrefab(companion);
    // Points into VFXPrefabs, so that vector mustn't change after loading.
    _data.Set(info.Id, &info);
  }
  for (const auto& [key, color] : VFXTintColorsForElements) {
    _elementSetsForVFX.emplace_back(ElementSet::MakeFromKey(key), color);
  }
}

void VFXContent::SetupPrefab(const std::shared_ptr<ObjectTemplate>& prefab) {
  // Effects that share a template also share its pool.
  if (!prefab || _pools.Contains(prefab.get())) return;
  auto pool = std::make_shared<EngineObjectPool>(prefab, 0, &Object());
  // Whether an effect is pooled is known only after the first one was created.
  EngineObject* first = pool->GetObjectFromPool(false);
  const auto* settings = first->GetComponent<VFXView>();
  if (!settings || !settings->DoesUsePool) {
    first->Destroy();
    return;
  }
  // The pool owns this callback, so a strong pointer in it would keep the pool alive forever.
  // Views that end after the pool is gone find the weak pointer empty and aren't returned.
  pool->OptionalClean = [pool = std::weak_ptr(pool)](EngineObject& object) {
    auto* view = object.GetComponent<VFXView>();
    if (!view) return;
    view->CustomDestroyAction = [pool](VFXView& ended) {
      if (const auto living = pool.lock()) living->ReturnPooledItem(ended.Object());
    };
    view->Clean();
  };
  pool->MaxSize = settings->MaxPooledObjects;
  pool->ReturnPooledItem(*first);
  pool->ExpandPool(settings->MinPooledObjects);
  _pools.Set(prefab.get(), std::move(pool));
}

VFXView* VFXContent::GetVfx(const std::shared_ptr<ObjectTemplate>& prefab) {
  if (!prefab) return nullptr;
  EngineObject* object = nullptr;
  if (const auto pool = _pools.Get(prefab.get())) {
    object = pool->GetObjectFromPool(false);
    if (!object) return nullptr;
    // The previous parent may be inactive now.
    object->SetParent(&Object());
    object->SetActive(true);
  } else {
    object = &prefab->InstantiateInPlace(&Object());
  }
  return object->GetComponent<VFXView>();
}

VFXView* VFXContent::PlayVfx(const std::string& key, const VFXInputPtr& input) {
  VFXContent* content = Instance();
  const VFXInfo* info = content && !IsSwitchedOff() ? content->_data.Get(key) : nullptr;
  // Without a main view nothing happens at all: no companions and no sound.
  VFXView* view = info ? content->GetVfx(info->MainVfx) : nullptr;
  if (!view) return nullptr;
  for (const auto& companion : info->SubVfx) {
    if (VFXView* sub = content->GetVfx(companion)) sub->Play(input, true);
  }
  BaseAudioManager::PlayAudio(key);
  view->Play(input, false);
  return view;
}

VFXView* VFXContent::PlayVfx(const std::string& key, const VFXInputPtr& input, IBoardViewAccessor& board,
                             const WatcherPtr& watcher) {
  // Writes to the caller's input, so an input reused for another board or watcher changes for the
  // earlier effect too.
  input->Watcher = watcher;
  input->ViewAccessor = &board;
  input->Layout = board.GetEmptyLayout();
  return PlayVfx(key, input);
}

Color VFXContent::GetVFXColorForMatchIdentifier(const std::string& matchIdentifier) const {
  // The identifier "red", for example, is looked up as an element_cell with the option
  // "match_red".
  return GetVFXColorForOption(ElementOption("element_cell", {"match_" + matchIdentifier}));
}

Color VFXContent::GetVFXColorForCellElement(const CellElement& element) const {
  return GetVFXColorForOption(ElementOption(element));
}

Color VFXContent::GetVFXColorForOption(const ElementOption& option) const {
  // The first set that contains the option wins, so a narrow set has to come before a wider one
  // that overlaps it.
  for (const auto& [set, color] : _elementSetsForVFX) {
    if (set.ContainsOption(option)) return color;
  }
  return {};
}
