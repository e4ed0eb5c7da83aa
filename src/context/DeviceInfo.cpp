/*
 * Answers questions about the device, the version, the branch and the scale of the display, mostly
 * by asking the engine, and applies the debug switches for loading and unloading. The version and
 * the branch text are kept between calls; the version sits behind a lock so that several threads
 * can ask for it.
 */
#include "context/DeviceInfo.h"

#include <mutex>

#include "context/Debugging.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/utilities/DeviceSize.h"
#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/TaskQueue.h"

using Debugging = KQConstants::Debugging;

namespace {
const Logger logger("DeviceInfo");
std::mutex versionLock;
std::string currentVersion;
}  // namespace

bool DeviceInfo::IsDebugForcedOff() {
  // Off the main thread the switch is not looked up and the answer is false.
  return TaskQueue::IsMainThread() && Debugging::IsUsingPersistantOption(Debugging::ForceDebugOff);
}

const std::string& DeviceInfo::GetGitBranch() {
  // Read once per run, so a later change of branch goes unnoticed. If the file cannot be read, no
  // prefix matches and GetEnvironmentFromBranch yields Dev.
  static const std::string head = TextResources::ReadFile("../.git/HEAD").value_or("");
  return head;
}

bool DeviceInfo::IsOnDLCBranch() {
  return GetGitBranch().starts_with("ref: refs/heads/feature/dlc/");
}

ServerEnvironment DeviceInfo::GetEnvironmentFromBranch() {
  const std::string& branch = GetGitBranch();
  // A head of "ref: refs/heads/release/1.2" gives Qa.
  if (branch.starts_with("ref: refs/heads/release/")) return ServerEnvironment::Qa;
  if (branch.starts_with("ref: refs/heads/master") || IsOnDLCBranch()) return ServerEnvironment::Stage;
  return ServerEnvironment::Dev;
}

std::string DeviceInfo::GetVersion() {
  std::lock_guard lock(versionLock);
  // Only the main thread asks the device; other threads get what is cached so far.
  if (currentVersion.empty() && TaskQueue::IsMainThread() && Engine::Exists()) {
    currentVersion = Engine::Current().GetDevice().GetVersion();
  }
  return currentVersion;
}

std::string DeviceInfo::GetMajorOfVersion(const std::string& version) {
  // Without a dot, find returns npos and substr keeps the whole text, so "7" gives "7".
  return version.substr(0, version.find('.'));
}

std::string DeviceInfo::GetMinorOfVersion(const std::string& version) {
  const size_t dot = version.find('.');
  // For "1.52.3" the rest after the first dot is "52.3", whose major part is "52".
  return dot == std::string::npos ? "" : GetMajorOfVersion(version.substr(dot + 1));
}

std::string DeviceInfo::GetIDFV() {
  return Engine::Current().GetDevice().DeviceId();
}

bool DeviceInfo::AllowAsyncLoading() {
  // The hook is tested before the call because calling an empty std::function throws.
  if (IsSceneTransitionRunning && IsSceneTransitionRunning()) return false;
  return !Debugging::IsUsingPersistantOption(Debugging::DisableAsyncLoading);
}

bool DeviceInfo::AllowUnloading() {
  return !Debugging::IsUsingPersistantOption(Debugging::DisableUnloading);
}

float DeviceInfo::GetAspectRatioMultiplier() {
  switch (DeviceSize::GetAspectRatio()) {
    case DeviceSize::Ratio1959:
      return 0.805f;
    case DeviceSize::Ratio189:
      return 0.875f;
    default:
      return 1;
  }
}

float DeviceInfo::GetDefaultScale() {
  switch (DeviceSize::GetAspectRatio()) {
    case DeviceSize::Ratio1959:
    case DeviceSize::Ratio189:
      return 0.7875f;
    case DeviceSize::Ratio169:
      return 0.9f;
    case DeviceSize::Ratio32:
      return 0.95f;
    default:
      return 1;
  }
}

void DeviceInfo::NeutralizeResolution() {
  Engine& engine = Engine::Current();
  const int w = static_cast<int>(engine.ScreenSize().X), h = static_cast<int>(engine.ScreenSize().Y);
  // A portrait screen of 1080x1920 stays as it is, since its height is below 2048.
  if ((h >= w && h < 2048) || (w >= h && w < 1536)) {
    logger.Info("RESOLUTION | OKAY {}x{}", w, h);
    return;
  }
  // With an aspect value of 0.5625, a is 0.75 and the size becomes 1152x2048, which keeps that
  // ratio.
  const float a = DeviceSize::GetAspectValue() / 0.75f;
  const int width = a > 1 ? 1536 : static_cast<int>(a * 1536);
  const int height = a > 1 ? static_cast<int>(a * 2048) : 2048;
  logger.Info("RESOLUTION | CHANGED {}x{} 0.75 {} {} {}", width, height, a, w, h);
  engine.SetScreenSize({static_cast<float>(width), static_cast<float>(height)});
}
