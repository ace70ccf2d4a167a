#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "common/Number.h"

namespace qel {

enum class LogLevel { Debug, Info, Warn, Error, Fatal };

/// Writes log lines by category: Log("battle").warn("No definition {} for {}", name, unit). Each "{}" is replaced by
/// the next argument. Lines go to standard error. After setFolder() they all go into a file for each day, and to
/// standard error only from Warn on. Never log secrets.
class Log {
 public:
  explicit Log(std::string_view category) : _category(category) {}

  template <class... Args>
  void debug(std::string_view format, const Args&... args) const {
    write(LogLevel::Debug, format, {text(args)...});
  }
  template <class... Args>
  void info(std::string_view format, const Args&... args) const {
    write(LogLevel::Info, format, {text(args)...});
  }
  template <class... Args>
  void warn(std::string_view format, const Args&... args) const {
    write(LogLevel::Warn, format, {text(args)...});
  }
  template <class... Args>
  void error(std::string_view format, const Args&... args) const {
    write(LogLevel::Error, format, {text(args)...});
  }
  template <class... Args>
  void fatal(std::string_view format, const Args&... args) const {
    write(LogLevel::Fatal, format, {text(args)...});
  }

  /// What is below `level` is dropped. The default is Info.
  static void setLevel(LogLevel level);
  /// Creates the folder if it doesn't exist.
  static void setFolder(const std::string& folder);
  /// Sends all lines to a function, for tests. An empty function ends that.
  using Sink = std::function<void(LogLevel, std::string_view category, std::string_view line)>;
  static void setSink(Sink sink);

 private:
  static std::string text(std::string_view value) { return std::string(value); }
  static std::string text(const char* value) { return value ? value : ""; }
  static std::string text(const std::string& value) { return value; }
  template <class T>
  static std::string text(T value) requires std::is_arithmetic_v<T> {
    return numberText(static_cast<double>(value));
  }

  void write(LogLevel level, std::string_view format, std::initializer_list<std::string> args) const;
  std::string_view _category;
};

}  // namespace qel
