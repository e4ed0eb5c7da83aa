/*
 * Leaves a report behind when the process dies from a fatal signal. The constructor prepares all
 * that the handler needs: the file path, a spare stack and a log target that keeps the last lines
 * in a static ring. `OnCrash` writes the signal, the stack and the ring to the file, then lets the
 * previous handler finish the process. `TakeLastCrash` fetches that file in a later run. Path,
 * ring and old handlers are shared by the whole process.
 */
#include "sdk/crash/CrashReporter.h"

#include <cxxabi.h>
#include <execinfo.h>
#include <fcntl.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <mutex>

#include "framework/core/LogControl.h"
#include "framework/resources/TextResources.h"

namespace {

constexpr int Signals[] = {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS};
constexpr int MaxStackFrames = 64;

// Static memory for the signal handler, which must not allocate.
char crashFile[4096];
struct sigaction before[std::size(Signals)];
char spareStack[1 << 16];

constexpr size_t LineCount = 40, LineLength = 240;
char lines[LineCount][LineLength];
volatile size_t nextLine = 0;

void Write(int file, const char* text, size_t length) {
  // `write` may accept only a part, so the rest is sent again. An error ends the loop and leaves
  // the report shorter.
  while (length > 0) {
    const ssize_t written = write(file, text, length);
    if (written <= 0) return;
    text += written;
    length -= static_cast<size_t>(written);
  }
}

void WriteText(int file, const char* text) {
  Write(file, text, strlen(text));
}

void OnCrash(int signal) {
  // Restores the previous handlers, for further crashes and for the re-raised signal.
  for (size_t i = 0; i < std::size(Signals); ++i) sigaction(Signals[i], &before[i], nullptr);
  const int file = open(crashFile, O_WRONLY | O_CREAT | O_TRUNC, 0600);
  if (file >= 0) {
    // Makes two digits by hand, without a formatting function that might allocate: 11 becomes
    // "11", 4 becomes "04".
    const char number[] = {static_cast<char>('0' + signal / 10), static_cast<char>('0' + signal % 10), '\n',
                           0};
    WriteText(file, "signal ");
    WriteText(file, number);
    void* frames[MaxStackFrames];
    // Unlike `backtrace_symbols`, this writes straight to the file and allocates no memory.
    backtrace_symbols_fd(frames, backtrace(frames, MaxStackFrames), file);
    WriteText(file, "last log lines\n");
    for (size_t i = 0; i < LineCount; ++i) {
      // `nextLine` is the oldest slot, so the lines come out in order: with 3, slots 3 to 39 and
      // then 0 to 2. The lock isn't taken here, since the interrupted thread may hold it.
      const char* line = lines[(nextLine + i) % LineCount];
      // A full line has no terminating zero, hence the limit.
      const size_t length = strnlen(line, LineLength);
      if (length == 0) continue;
      Write(file, line, length);
      WriteText(file, "\n");
    }
    close(file);
  }
  // The signal is blocked while its handler runs, so this one is delivered to the restored handler
  // after the return.
  raise(signal);
}

class LastLines : public LogTarget {
 public:
  void Write(LogLevel, const std::string& logger, std::string_view text) override {
    std::lock_guard lock(_lock);
    char* line = lines[nextLine];
    // Removes the rest of a longer old line and provides the terminating zero for a shorter one.
    memset(line, 0, LineLength);
    // A name gets at most 60 of the 240 bytes, which leaves at least 179 for the text after the
    // separator.
    const size_t name = std::min(logger.size(), LineLength / 4);
    memcpy(line, logger.data(), name);
    line[name] = '|';
    memcpy(line + name + 1, text.data(), std::min(text.size(), LineLength - name - 1));
    nextLine = (nextLine + 1) % LineCount;
  }

 private:
  std::mutex _lock;
};

void CatchCrashes() {
  // The first call loads a library, which the signal handler must not do.
  void* frame[1];
  backtrace(frame, 1);
  stack_t stack{};
  // After a stack overflow the handler can only run on another stack. One that this thread already
  // has is kept.
  if (sigaltstack(nullptr, &stack) == 0 && (stack.ss_flags & SS_DISABLE)) {
    stack = {.ss_sp = spareStack, .ss_flags = 0, .ss_size = sizeof spareStack};
    sigaltstack(&stack, nullptr);
  }
  struct sigaction action {};
  action.sa_handler = OnCrash;
  action.sa_flags = SA_ONSTACK;
  for (size_t i = 0; i < std::size(Signals); ++i) sigaction(Signals[i], &action, &before[i]);
}

/// Converts "game(_ZN5Board4DropEv+0x12) [0x55...]" to "Board::Drop()".
std::string Readable(std::string frame) {
  // The path to the program may contain parentheses, too.
  const size_t start = frame.rfind('('), end = frame.find('+', start);
  // A frame without a name, such as "game(+0x12)", stays as it is.
  if (start == frame.npos || end == frame.npos || end == start + 1) return frame;
  const std::string name = frame.substr(start + 1, end - start - 1);
  int status = 0;
  char* plain = abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status);
  // Names that aren't mangled, such as those of C functions, give null and are used directly.
  const std::string readable = plain ? plain : name;
  std::free(plain);
  return readable;
}

}  // namespace

CrashReporter::CrashReporter(const std::filesystem::path& own)
    : _records(own / "crashes.jsonl"),
      _crashFile(own / "last-crash"),
      _lastLines(std::make_shared<LastLines>()) {
  std::error_code error;
  std::filesystem::create_directories(own, error);
  // An absolute path still fits if the working directory changes before the crash.
  const std::string file = std::filesystem::absolute(_crashFile, error).string();
  // The path and its terminating zero must fit into `crashFile`. Otherwise no handler is
  // installed.
  if (file.size() >= sizeof crashFile) return;
  strcpy(crashFile, file.c_str());
  LogControl::AddTarget(_lastLines);
  CatchCrashes();
}

CrashReporter::~CrashReporter() {
  LogControl::RemoveTarget(_lastLines);
  for (size_t i = 0; i < std::size(Signals); ++i) {
    struct sigaction now {};
    // Restores only signals that still lead to `OnCrash`. A handler that somebody installed later
    // stays.
    if (sigaction(Signals[i], nullptr, &now) == 0 && now.sa_handler == OnCrash) {
      sigaction(Signals[i], &before[i], nullptr);
    }
  }
}

std::optional<std::string> CrashReporter::TakeLastCrash() {
  const auto text = TextResources::ReadFile(_crashFile);
  std::error_code error;
  std::filesystem::remove(_crashFile, error);
  return text;
}

std::string CrashReporter::Stack() {
  void* frames[MaxStackFrames];
  const int count = backtrace(frames, MaxStackFrames);
  char** names = backtrace_symbols(frames, count);
  std::string stack;
  // Skips this function.
  for (int i = 1; names && i < count; ++i) stack += Readable(names[i]) + '\n';
  // The names share one block of memory with the array, so a single `free` is enough.
  std::free(names);
  return stack;
}
