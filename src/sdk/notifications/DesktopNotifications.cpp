/*
 * Shows notifications on the Linux desktop at a later time, if possible even when the game has
 * ended. `Schedule` hands each notice to a systemd timer; if that fails, a timer in this process
 * shows it. Either way the notice is kept in a JSON file, so that a later run can still cancel or
 * count it. The desktop's number tells whether a notice has been shown: it comes directly from
 * `Show`, or from an answer file that the systemd job writes. One lock guards the list, since the
 * process's own timers use it too.
 */
#include "sdk/notifications/DesktopNotifications.h"

#include <systemd/sd-bus.h>

#include <algorithm>
#include <cinttypes>
#include <filesystem>
#include <mutex>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/TimeUtils.h"

namespace {

const Logger logger("DesktopNotifications");

constexpr const char* Service = "org.freedesktop.Notifications";
constexpr const char* Place = "/org/freedesktop/Notifications";
constexpr const char* Sender = "Scoop Trail";
constexpr const char* Session = "org.freedesktop.systemd1";
// One second, so that a desktop that doesn't respond can't hold up the caller for long.
constexpr uint64_t TimeoutMicroseconds = 1000000;

struct Notice {
  int Id = 0;
  int64_t Due = 0;
  std::string Title, Message;
  /// Id assigned by the desktop; 0 until it is known.
  int64_t Number = 0;
  /// systemd timer that shows it. Empty: shown by this process.
  std::string Timer;

  void Describe(Fields& fields) {
    fields("Id", Id);
    fields("Due", Due);
    fields("Title", Title);
    fields("Message", Message);
    fields("Number", Number);
    fields("Timer", Timer);
  }
};

/// Connection to the desktop. Opened for each call, because calls come from two threads.
class Desktop {
 public:
  Desktop() {
    // Without a bus the object still works, but its calls report failure.
    if (sd_bus_open_user(&_bus) < 0) _bus = nullptr;
    if (_bus) sd_bus_set_method_call_timeout(_bus, TimeoutMicroseconds);
  }
  ~Desktop() { sd_bus_flush_close_unref(_bus); }
  Desktop(const Desktop&) = delete;

  template <class... Args>
  bool Call(const char* operation, sd_bus_message** answer, const char* types, Args... args) {
    return _bus &&
           sd_bus_call_method(_bus, Service, Place, Service, operation, nullptr, answer, types, args...) >= 0;
  }
  /// Returns the desktop's id of the notification, or 0 if it can't be shown.
  uint32_t Show(const std::string& title, const std::string& message) {
    // Must start as null, because `Call` doesn't touch it without a bus, and it is released below
    // in any case.
    sd_bus_message* answer = nullptr;
    uint32_t number = 0;
    // The arguments must match the signature in number and type, which the compiler can't check.
    // The two zeros are the lengths of the empty lists of actions and hints, and -1 leaves the
    // display time to the desktop.
    if (Call("Notify", &answer, "susssasa{sv}i", Sender, 0u, "", title.c_str(), message.c_str(), 0, 0, -1)) {
      sd_bus_message_read(answer, "u", &number);
    }
    sd_bus_message_unref(answer);
    return number;
  }
  /// Lets systemd show the notification, even if the game isn't running then. answer: file to which the
  /// desktop's id of the notification is written. Returns false without systemd.
  bool HandOver(const Notice& notice, const std::string& answer) {
    // systemd reads "@" as seconds since 1970, so the milliseconds are dropped: 5999 gives "@5".
    const std::string when = fmt::format("@{}", notice.Due / 1000);
    const char* program = "/usr/bin/busctl";
    // The numbers between the arguments are counts and must be adjusted with them: 3 timer
    // properties, 1 further unit with 4 properties, 1 command with 17 arguments, including the
    // program's name. "--" keeps `busctl` from taking "-1" or a title with a leading dash for an
    // option. The accuracy of one second replaces systemd's default of a minute. `CollectMode`
    // unloads the service even after a failure.
    return CallSession("StartTransientUnit", "ssa(sv)a(sa(sv))", (notice.Timer + ".timer").c_str(), "fail",
                       // The timer removes itself after it has fired.
                       3, "TimersCalendar", "a(ss)", 1, "OnCalendar", when.c_str(), "AccuracyUSec", "t",
                       uint64_t{1000000}, "RemainAfterElapse", "b", 0,
                       // The service started by the timer.
                       1, (notice.Timer + ".service").c_str(), 4, "Type", "s", "oneshot", "CollectMode", "s",
                       "inactive-or-failed", "StandardOutputFile", "s", answer.c_str(), "ExecStart",
                       "a(sasb)", 1, program, 17, program, "--user", "--", "call", Service, Place, Service,
                       "Notify", "susssasa{sv}i", Sender, "0", "", notice.Title.c_str(),
                       notice.Message.c_str(), "0", "0", "-1", 0);
  }
  void TakeBack(const Notice& notice) {
    // Stopping the timer is enough, since nothing else starts the service.
    CallSession("StopUnit", "ss", (notice.Timer + ".timer").c_str(), "replace");
  }

 private:
  template <class... Args>
  bool CallSession(const char* operation, const char* types, Args... args) {
    return _bus &&
           sd_bus_call_method(_bus, Session, "/org/freedesktop/systemd1", "org.freedesktop.systemd1.Manager",
                              operation, nullptr, nullptr, types, args...) >= 0;
  }
  sd_bus* _bus = nullptr;
};

struct NoticeList : Describable {
  std::vector<Notice> Notices;
  void Describe(Fields& fields) override { fields("Notices", Notices); }
};

}  // namespace

/// Running timers refer to it weakly.
class DesktopNotifications::Notices : public std::enable_shared_from_this<Notices> {
 public:
  // systemd gets a path derived from this one and doesn't share the game's working directory, so
  // it must be absolute.
  explicit Notices(const std::string& file) : _file(std::filesystem::absolute(file)) {
    const auto text = TextResources::ReadFile(_file);
    if (!text) return;
    try {
      const AnyValue value = ParseJson(*text);
      JsonReader(value).Visit(_list);
    } catch (const JsonError& error) {
      logger.Warn("the kept notices can't be read: {}", error.what());
      // Reading may have stopped halfway, so a partly filled list is dropped.
      _list = {};
    }
  }
  void Add(Notice notice, int64_t delay) {
    // A notice with the same id is replaced. This must come before the lock, which `Remove` takes
    // itself and which can't be taken twice. It also deletes the old answer file, whose number
    // would otherwise be taken for the new notice's.
    Remove([id = notice.Id](const Notice& other) { return other.Id == id; });
    std::lock_guard lock(_lock);
    // With the due time in it, a rescheduled notice gets another unit name than its predecessor.
    notice.Timer = fmt::format("scoop-trail-{}-{}", notice.Due, notice.Id);
    if (!Desktop().HandOver(notice, AnswerFile(notice))) {
      notice.Timer.clear();
      ThreadUtil::OneShotTimer(
          [self = weak_from_this(), id = notice.Id, due = notice.Due] {
            if (const auto notices = self.lock()) notices->Show(id, due);
          },
          delay);
    }
    // The lock is still held, so even a timer without delay finds the notice in the list.
    _list.Notices.push_back(std::move(notice));
    Save();
  }
  template <class Question>
  void Remove(Question&& isMeant) {
    std::lock_guard lock(_lock);
    // Has to come first, because the number decides whether there is a timer to stop or a
    // notification to close.
    ReadAnswers();
    std::erase_if(_list.Notices, [&](const Notice& notice) {
      if (!isMeant(notice)) return false;
      if (!notice.Timer.empty()) {
        // With a number, the timer has already fired. A notice of this process has no timer to
        // stop; its callback just won't find it any more.
        if (!notice.Number) Desktop().TakeBack(notice);
        std::error_code error;
        std::filesystem::remove(AnswerFile(notice), error);
      }
      if (notice.Number)
        Desktop().Call("CloseNotification", nullptr, "u", static_cast<uint32_t>(notice.Number));
      return true;
    });
    Save();
  }
  int CountShown() {
    std::lock_guard lock(_lock);
    ReadAnswers();
    // A number is never reset, so a notification counts until it is removed here, even if the
    // player has closed it.
    return static_cast<int>(
        std::ranges::count_if(_list.Notices, [](const Notice& notice) { return notice.Number; }));
  }

 private:
  std::string AnswerFile(const Notice& notice) const { return _file + "-" + std::to_string(notice.Id); }
  /// Reads which notifications systemd has shown.
  void ReadAnswers() {
    for (Notice& notice : _list.Notices) {
      if (notice.Timer.empty() || notice.Number) continue;
      const std::string answer = TextResources::ReadFile(AnswerFile(notice)).value_or("");
      // `busctl` prints the type before the value, so "u 42" gives 42. If the file is missing or
      // still empty, the number stays 0 and is looked up again next time.
      std::sscanf(answer.c_str(), "u %" SCNd64, &notice.Number);
    }
  }
  void Show(int id, int64_t due) {
    std::lock_guard lock(_lock);
    for (Notice& notice : _list.Notices) {
      // If the desktop can't show it, the number stays 0 and the notice counts as not shown.
      if (notice.Id == id && notice.Due == due) notice.Number = Desktop().Show(notice.Title, notice.Message);
    }
    Save();
  }
  void Save() const {
    // Callers hold the lock. If writing fails, the list in memory remains valid for this run.
    const std::string text = WriteJson(_list);
    try {
      Disk::Local()->Write(_file, Bytes(text.begin(), text.end()));
    } catch (const std::exception& error) {
      logger.Warn("the notices can't be kept: {}", error.what());
    }
  }

  std::mutex _lock;
  std::string _file;
  NoticeList _list;
};

DesktopNotifications::DesktopNotifications(const std::string& file)
    : _notices(std::make_shared<Notices>(file)) {}

// Notices that systemd has taken over still appear after this; those of this process don't.
DesktopNotifications::~DesktopNotifications() = default;

void DesktopNotifications::Schedule(int64_t delayMilliseconds, int id, const std::string& title,
                                    const std::string& message) {
  // systemd needs the absolute time, the timer in this process the delay, so both are passed on.
  const int64_t due = TimeUtils::GetTimeNowInMilliseconds() + delayMilliseconds;
  _notices->Add({id, due, title, message, 0, ""}, delayMilliseconds);
}

void DesktopNotifications::Cancel(int id) {
  // Works before and after the notice is shown: a waiting one is called off, a visible one is
  // closed.
  _notices->Remove([id](const Notice& notice) { return notice.Id == id; });
}

void DesktopNotifications::CancelAll() {
  _notices->Remove([](const Notice&) { return true; });
}

int DesktopNotifications::NotificationCount() const {
  return _notices->CountShown();
}

bool DesktopNotifications::CheckPermission() const {
  sd_bus_message* answer = nullptr;
  // Any answer proves that a notification service is running. The content isn't needed.
  const bool isThere = Desktop().Call("GetServerInformation", &answer, "");
  sd_bus_message_unref(answer);
  return isThere;
}
