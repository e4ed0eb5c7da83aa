/*
 * Sets up the one shared ContentAccessor and its pack loader, and prepares the data of content
 * components on creation.
 */
#include "level/view/content/ContentAccessor.h"

#include "context/DeviceInfo.h"

void ContentAccessor::Describe(Fields& fields) {
  fields("AvailableContent", AvailableContent);
}

void ContentAccessor::OnCreate() {
  // A second accessor destroys itself and leaves the first in place.
  if (Instance()) {
    Object().Destroy();
    return;
  }
  _instance = this;
  if (!Object().Parent()) Object().KeepAcrossScenes();
  DynamicPrefabLoader::SetDefaultParent(AvailableContent, Object());
  _loader =
      std::make_unique<DynamicPrefabLoader>([this] { return AvailableContent; }, nullptr, "Content", true);
  _loader->WillLoadAsync = DeviceInfo::AllowAsyncLoading;
  _loader->WillUnloadAssets = DeviceInfo::AllowUnloading;
  _loader->Start();
}

void ContentAccessor::OnDestroy() {
  // A duplicate never got a loader.
  if (_loader) _loader->Destroy();
}

void PrefabContent::OnCreate() {
  LoadInstance();
  if (!IsDataAvailable()) ReloadSets();
}
