/*
 * Converts between a count of 100-nanosecond ticks and ISO 8601 text with the calendar types of
 * std::chrono. Formatting splits the ticks into whole days and a time of day. Parsing consumes the
 * text from the left through a Reader, checks the fields and moves the result to UTC. Text that
 * doesn't fit ends in std::invalid_argument.
 */
#include "framework/values/DateTime.h"

#include <spdlog/fmt/fmt.h>

#include <charconv>
#include <chrono>
#include <stdexcept>

namespace {

namespace chrono = std::chrono;
using Tick = chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
constexpr chrono::sys_days Epoch = chrono::sys_days(chrono::year(1) / 1 / 1);

/// Parses a text from left to right.
class Reader {
 public:
  explicit Reader(std::string_view text) : _text(text) {}
  // Needs exactly this many characters, all used by from_chars, so "1a" and a text that is too
  // short fail. The sign check is there because from_chars accepts "-5" as two characters.
  int Number(size_t digits) {
    int number = 0;
    const std::string_view part = _text.substr(0, digits);
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    if (part.size() < digits || end != part.data() + digits || error != std::errc() || number < 0) Fail();
    _text.remove_prefix(digits);
    return number;
  }
  bool Skip(char expected) {
    if (!_text.starts_with(expected)) return false;
    _text.remove_prefix(1);
    return true;
  }
  void Need(char expected) {
    if (!Skip(expected)) Fail();
  }
  bool IsAtEnd() const { return _text.empty(); }
  bool IsAtDigit() const { return !_text.empty() && _text[0] >= '0' && _text[0] <= '9'; }
  [[noreturn]] static void Fail() { throw std::invalid_argument("this is no date and time"); }

 private:
  std::string_view _text;
};

}  // namespace

std::string DateTime::ToIso8601() const {
  using namespace std::chrono;
  const Tick whole(Ticks);
  // floor rounds down for negative ticks too, so the time of day can't be negative: -1 tick is the
  // day before Epoch at 23:59:59.9999999.
  const auto day = floor<days>(whole);
  const year_month_day date(Epoch + day);
  const hh_mm_ss time(whole - day);
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}Z", static_cast<int>(date.year()),
                     static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                     time.hours().count(), time.minutes().count(), time.seconds().count(),
                     time.subseconds().count());
}

DateTime DateTime::FromIso8601(std::string_view text) {
  using namespace std::chrono;
  Reader reader(text);
  const int yearNumber = reader.Number(4);
  reader.Need('-');
  const int monthNumber = reader.Number(2);
  reader.Need('-');
  const int dayNumber = reader.Number(2);
  const year_month_day date(year(yearNumber), month(static_cast<unsigned>(monthNumber)),
                            day(static_cast<unsigned>(dayNumber)));
  reader.Need('T');
  const hours hour(reader.Number(2));
  reader.Need(':');
  const minutes minute(reader.Number(2));
  Tick time = hour + minute;
  if (reader.Skip(':')) time += seconds(reader.Number(2));
  if (reader.Skip('.')) {
    // Each digit is worth a tenth of the one before: ".25" adds 2,000,000 and 500,000 ticks. After
    // seven digits the share is 0, so further digits are consumed without effect.
    for (int64_t share = 1'000'000; reader.IsAtDigit(); share /= 10) time += Tick(share * reader.Number(1));
  }
  if (!date.ok() || hour >= hours(24) || minute >= minutes(60)) Reader::Fail();
  if (!reader.Skip('Z') && !reader.IsAtEnd()) {
    const bool isBehind = reader.Skip('-');
    if (!isBehind) reader.Need('+');
    Tick offset = hours(reader.Number(2));
    reader.Skip(':');
    offset += minutes(reader.Number(2));
    // Local time ahead of UTC is the later one, so 12:00+02:00 becomes 10:00. A result below 0 or
    // above 24 hours carries into the neighbouring day when the date is added.
    time -= isBehind ? -offset : offset;
  }
  if (!reader.IsAtEnd()) Reader::Fail();
  return {(Tick(sys_days(date) - Epoch) + time).count()};
}
