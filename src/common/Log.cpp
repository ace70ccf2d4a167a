#include "common/Log.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <map>
#include <mutex>
#include <system_error>
#include <utility>

namespace qel {
namespace {

/// Lines with the same category and format. Only the first 50 are written, and after them one a minute, so that no
/// player can fill the disk by causing the same line again and again.
struct Kind {
  static constexpr double kAtOnce = 50, kSeconds = 60;
  // How many of these lines may be written now. The number grows by one every kSeconds seconds.
  double left = kAtOnce;
  // When `left` was last computed.
  std::time_t at = 0;
  // How many lines were not written since the last one that was.
  long leftOut = 0;

  bool mayWrite(std::time_t now) {
    left = std::min(kAtOnce, left + static_cast<double>(std::max<std::time_t>(now - at, 0)) / kSeconds);
    at = now;
    if (left < 1) return ++leftOut, false;
    left -= 1;
    return true;
  }
};

struct Output {
  // The worker that decodes pictures reports broken files, too.
  std::mutex mutex;
  LogLevel level = LogLevel::Info;
  std::string folder;
  Log::Sink sink;
  // By category and format.
  std::map<std::string, Kind> kinds;
};

Output& output() {
  static Output output;
  return output;
}

// Bytes.
constexpr std::size_t kLongestLine = 8000;
constexpr const char* kNames[] = {"DEBUG", "INFO", "WARN", "ERROR", "FATAL"};

}  // namespace

void Log::setLevel(LogLevel level) { output().level = level; }
void Log::setFolder(const std::string& folder) {
  // If the folder can't be created, lines go to standard error only.
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  output().folder = folder;
}
void Log::setSink(Sink sink) { output().sink = std::move(sink); }

void Log::write(LogLevel level, std::string_view format, std::initializer_list<std::string> args) const {
  Output& out = output();
  if (level < out.level) return;
  std::string line;
  const std::string* next = args.begin();
  for (std::size_t at = 0; at < format.size(); ++at) {
    if (format.substr(at, 2) == "{}" && next != args.end()) {
      line += *next++;
      ++at;
    } else {
      line += format[at];
    }
  }
  const std::lock_guard lock(out.mutex);
  if (out.sink) return out.sink(level, _category, line);
  const std::time_t now = std::time(nullptr);
  Kind& kind = out.kinds[std::string(_category) + " " + std::string(format)];
  if (!kind.mayWrite(now)) return;
  // Some texts in it come from a server, and can be very long.
  line.resize(std::min(line.size(), kLongestLine));
  if (const long leftOut = std::exchange(kind.leftOut, 0))
    line += " (and " + std::to_string(leftOut) + " like this since the last one)";
  std::tm date{};
  localtime_r(&now, &date);
  char stamp[32];
  std::strftime(stamp, sizeof stamp, "%Y-%m-%d %H:%M:%S", &date);
  const int width = static_cast<int>(_category.size());
  const auto writeTo = [&](std::FILE* file) {
    std::fprintf(file, "%s %s [%.*s] %s\n", stamp, kNames[static_cast<int>(level)], width, _category.data(),
                 line.c_str());
  };
  const std::string path = out.folder + "/" + std::string(stamp, 10) + ".log";
  std::FILE* const file = out.folder.empty() ? nullptr : std::fopen(path.c_str(), "a");
  if (!file || level >= LogLevel::Warn) writeTo(stderr);
  if (!file) return;
  writeTo(file);
  std::fclose(file);
}

}  // namespace qel
