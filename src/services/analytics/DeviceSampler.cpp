/*
 * Counts frames and playing time, and after every ten minutes of play sends a set of performance
 * events. CountFrame runs on each frame and calls Sample when enough time has added up; Sample
 * sends the values and starts a new period. Disk and network readings are running totals, so each
 * event carries the difference from the previous sample.
 */
#include "services/analytics/DeviceSampler.h"

#include <filesystem>
#include <sstream>

#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/network/HttpClient.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/TaskQueue.h"

using Events = KQAnalyticsEventOptions;

namespace {

/// Milliseconds. A longer time between frames counts as time in the background.
constexpr int64_t MaxFrameTime = 1000;

void Send(const char* event, double value) {
  AnalyticsEventService::Send(event, {{BaseAnalytics::Parameters::Value, value}});
}

// For example, 1572864 bytes give 1.5.
double Megabytes(int64_t bytes) {
  return static_cast<double>(bytes) / (1 << 20);
}

/// Returns the number of an entry in a system file, such as "MemAvailable: 123 kB", or 0.
int64_t ReadNumber(const std::string& file, const std::string& name) {
  // Words are split at white space, so name must include the colon. An unreadable file counts as
  // empty and gives 0.
  std::istringstream words(TextResources::ReadFile(file).value_or(""));
  for (std::string word; words >> word;) {
    int64_t number = 0;
    if (word == name && words >> number) return number;
  }
  return 0;
}

// Returns the first battery charge that can be read. With the error code, a missing folder gives
// an empty loop instead of an exception.
std::optional<double> BatteryCharge() {
  std::error_code error;
  for (const auto& supply : std::filesystem::directory_iterator("/sys/class/power_supply", error)) {
    // Ignores the batteries of mice and keyboards.
    if (!supply.path().filename().string().starts_with("BAT")) continue;
    if (const auto charge = TextResources::ReadFile(supply.path() / "capacity"))
      return std::atof(charge->c_str());
  }
  return std::nullopt;
}

}  // namespace

DeviceSampler::DeviceSampler() : _onFrame(TaskQueue::AddEveryFrameTask([this] { CountFrame(); })) {}

void DeviceSampler::CountFrame() {
  const int64_t now = ApplicationLifecycle::GetElapsed();
  // Stores the new time even if the frame is then ignored, so a long pause is left out only once.
  const int64_t length = now - std::exchange(_lastFrame, now);
  if (length > MaxFrameTime) return;
  _played += length;
  ++_frames;
  if (_played >= MillisecondsBetweenSamples) Sample();
}

void DeviceSampler::Sample() {
  if (const auto charge = BatteryCharge()) Send(Events::SampleBatteryCharge, *charge);
  const int64_t disk =
      ReadNumber("/proc/self/io", "read_bytes:") + ReadNumber("/proc/self/io", "write_bytes:");
  Send(Events::SampleDiskIOSampled, Megabytes(disk - std::exchange(_diskBytes, disk)));
  std::error_code error;
  const auto space = std::filesystem::space(Engine::Current().Options().PersistentFolder, error);
  if (!error) Send(Events::SampleDiskSpaceSampled, Megabytes(static_cast<int64_t>(space.available)));
  // Sample is public and can run before any frame was counted. For example, 36000 frames in 600000
  // ms give 60.
  if (_played > 0) {
    Send(Events::SampleFrameRateSampled,
         1000.0 * static_cast<double>(_frames) / static_cast<double>(_played));
  }
  // The file gives kilobytes, and the shift by 10 turns them into bytes.
  Send(Events::SampleMemorySpaceSampled, Megabytes(ReadNumber("/proc/meminfo", "MemAvailable:") << 10));
  const int64_t network = HttpClient::BytesReceived;
  Send(Events::SampleNetworkIOSampled, Megabytes(network - std::exchange(_networkBytes, network)));
  _played = _frames = 0;
}
