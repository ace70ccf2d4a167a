#include "app/Options.h"

#include <charconv>
#include <functional>
#include <stdexcept>

#include "qel/base/WebService.h"

namespace qel {
namespace {

template <class Number>
Number numberOf(const std::string& option, const std::string& text) {
  Number number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::invalid_argument(option + " needs a number, not \"" + text + "\"");
  return number;
}

struct Option {
  const char* name;
  // What it needs, or null.
  const char* value;
  const char* help;
  std::function<void(Options&, const std::string& value)> set;
};

const std::vector<Option>& known() {
  static const std::vector<Option> all = {
      {"--help", nullptr, "shows this", [](Options& o, const std::string&) { o.help = true; }},
      {"--offscreen", nullptr, "needs no display; time runs as fast as it can",
       [](Options& o, const std::string&) { o.offscreen = true; }},
      {"--fullscreen", nullptr, "fills the screen; Alt and Enter change it",
       [](Options& o, const std::string&) { o.fullscreen = true; }},
      {"--size", "WIDTHxHEIGHT", "of the window",
       [](Options& o, const std::string& value) {
         const std::size_t cross = value.find('x');
         if (cross == std::string::npos) throw std::invalid_argument("--size needs a size such as 1920x1080");
         o.width = numberOf<int>("--size", value.substr(0, cross));
         o.height = numberOf<int>("--size", value.substr(cross + 1));
         if (o.width < 1 || o.height < 1 || o.width > 8192 || o.height > 8192)
           throw std::invalid_argument("--size can't be " + value);
       }},
      {"--inset", "N", "keeps N design pixels free on both sides, as for a phone's camera",
       [](Options& o, const std::string& value) {
         o.inset = static_cast<float>(numberOf<int>("--inset", value));
         if (o.inset < 0 || o.inset > 200) throw std::invalid_argument("--inset can't be " + value);
       }},
      {"--fps", nullptr, "shows the frames a second", [](Options& o, const std::string&) { o.showRate = true; }},
      {"--debug", nullptr, "hangs a box of short ways for makers over the game",
       [](Options& o, const std::string&) { o.debug = true; }},
      {"--scene", "NAME", "begins with another scene", [](Options& o, const std::string& value) { o.scene = value; }},
      {"--server", "URL", "plays on another server, such as http://127.0.0.1:7010",
       [](Options& o, const std::string& value) {
         if (!isWebAddress(value))
           throw std::invalid_argument("--server needs an address that begins with http:// or https://");
         o.server = value.substr(0, value.find_last_not_of('/') + 1);
       }},
      {"--folder", "PATH", "keeps saved games and settings there",
       [](Options& o, const std::string& value) { o.folder = value; }},
      {"--data-folder", "PATH", "the game's own files, when they are not in \"data\" beside the program",
       [](Options& o, const std::string& value) { o.data = value; }},
      {"--frames", "N", "ends after so many frames",
       [](Options& o, const std::string& value) { o.frames = numberOf<int>("--frames", value); }},
      {"--picture", "FILE", "writes the last frame as a PNG",
       [](Options& o, const std::string& value) { o.picture = value; }},
      {"--seed", "N", "of the general random generator",
       [](Options& o, const std::string& value) { o.seed = numberOf<std::uint64_t>("--seed", value); }},
      {"--tour", "FILE", "plays the steps in a file", [](Options& o, const std::string& value) { o.tour = value; }},
      {"--monkey", "SEED", "taps at random, after the tour if there is one",
       [](Options& o, const std::string& value) { o.monkey = numberOf<std::uint64_t>("--monkey", value); }},
      {"--taps", "N", "of the monkey (1000)",
       [](Options& o, const std::string& value) { o.taps = numberOf<int>("--taps", value); }},
      {"--out", "FOLDER", "takes the pictures of a tour and the monkey's diary",
       [](Options& o, const std::string& value) { o.out = value; }},
  };
  return all;
}

}  // namespace

Options Options::read(const std::vector<std::string>& arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const Option* found = nullptr;
    for (const Option& option : known())
      if (arguments[i] == option.name) found = &option;
    if (!found) throw std::invalid_argument("unknown option " + arguments[i] + "; --help lists them");
    if (found->value && i + 1 == arguments.size()) throw std::invalid_argument(arguments[i] + " needs a value");
    found->set(options, found->value ? arguments[++i] : std::string());
  }
  return options;
}

std::string Options::usage() {
  std::string text = "qel [options]\n";
  for (const Option& option : known()) {
    std::string left = std::string("  ") + option.name + (option.value ? std::string(" ") + option.value : "");
    left.resize(std::max<std::size_t>(left.size() + 2, 28), ' ');
    text += left + option.help + "\n";
  }
  return text;
}

}  // namespace qel
