#pragma once

#include <algorithm>
#include <charconv>
#include <limits>
#include <span>
#include <stdexcept>
#include <string>
#include <system_error>
#include <vector>

namespace qel {

/// An option of a program's command line. Both readCommandLine() and the --help text work with the same table of
/// options. Mistakes of the user throw std::invalid_argument with a message for him.
template <class Options>
struct CommandOption {
  const char* name;
  // What --help calls the value that must follow; null for an option without one.
  const char* value;
  const char* help;
  void (*set)(Options& options, const std::string& value);
};

/// Calls CommandOption::set for each option in `line`.
template <class Options>
void readCommandLine(const std::vector<std::string>& line, std::span<const CommandOption<Options>> known,
                     Options& options) {
  for (std::size_t i = 0; i < line.size(); ++i) {
    const std::string name = line[i] == "-h" ? "--help" : line[i];
    const auto word = std::ranges::find_if(known, [&](const auto& one) { return name == one.name; });
    if (word == known.end()) throw std::invalid_argument("unknown option " + line[i] + "; --help lists them");
    if (word->value && i + 1 == line.size()) throw std::invalid_argument(line[i] + " needs a value");
    word->set(options, word->value ? line[++i] : std::string());
  }
}

/// A line of the --help text for each option.
template <class Options>
std::string helpFor(std::span<const CommandOption<Options>> known) {
  const auto left = [](const auto& word) {
    return std::string("  ") + word.name + (word.value ? std::string(" ") + word.value : "") + " ";
  };
  std::size_t width = 0;
  for (const auto& word : known) width = std::max(width, left(word).size());
  std::string text;
  for (const auto& word : known) {
    std::string help = word.help;
    for (std::size_t at = 0; (at = help.find('\n', at)) != std::string::npos;) help.insert(++at, width, ' ');
    text += left(word) + std::string(width - left(word).size(), ' ') + help + "\n";
  }
  return text;
}

/// Reads `text`, the value of the option `name`. It must be a number from `least` to `most`.
template <class Number>
Number numberOf(const std::string& name, const std::string& text, Number least = 0,
                Number most = std::numeric_limits<Number>::max()) {
  Number number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || number < least || number > most)
    throw std::invalid_argument(name + " can't be " + text);
  return number;
}

}  // namespace qel
