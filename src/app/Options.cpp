/*
 * Turns the command line into an Options value and writes the help text. One table drives both, so
 * an option that can be read is also explained. Each row has the option's name, a word for its
 * value, the help text and a function that stores the value in the Options it is handed. A row
 * that checks its value throws with a message that names the option.
 */
#include "app/Options.h"

#include "common/CommandLine.h"
#include "engine/net/Url.h"
#include "qel/base/Client.h"
#include "qel/base/WebService.h"

namespace qel {
namespace {

// A new option needs a row here and a field in Options. A null second entry belongs to an option
// without a value, whose function ignores the string.
constexpr CommandOption<Options> kOptions[] = {
    {"--help", nullptr, "shows this", [](Options& o, const std::string&) { o.help = true; }},
    {"--offscreen", nullptr, "needs no display; time runs as fast as it can",
     [](Options& o, const std::string&) { o.offscreen = true; }},
    {"--fullscreen", nullptr, "fills the screen; Escape in the foyer ends it, Alt and Enter change it",
     [](Options& o, const std::string&) { o.fullscreen = true; }},
    {"--size", "WIDTHxHEIGHT", "of the window",
     [](Options& o, const std::string& value) {
       // Splits at the first small x: "1920x1080" gives "1920" and "1080", while "1x2x3" leaves
       // "2x3" for the height. The lower limit of 1 keeps out 0, which in Options stands for a
       // size that suits the desktop.
       const std::size_t cross = value.find('x');
       if (cross == std::string::npos) throw std::invalid_argument("--size needs a size such as 1920x1080");
       o.width = numberOf("--size", value.substr(0, cross), 1, 8192);
       o.height = numberOf("--size", value.substr(cross + 1), 1, 8192);
     }},
    {"--inset", "N", "keeps N design pixels free on both sides, as for a phone's camera",
     [](Options& o, const std::string& value) { o.inset = static_cast<float>(numberOf("--inset", value, 0, 200)); }},
    {"--fps", nullptr, "shows the frames a second", [](Options& o, const std::string&) { o.showRate = true; }},
    {"--debug", nullptr, "shows a box with shortcuts for developers over the game",
     [](Options& o, const std::string&) { o.debug = true; }},
    {"--server", "URL", "plays on another server, such as http://127.0.0.1:7010",
     [](Options& o, const std::string& value) {
       const auto url = parseUrl(value);
       // The order matters: `url` may be dereferenced only once it is known to hold something. The
       // address of the own server is refused, because play on this machine is chosen by leaving
       // `server` empty.
       if (!url || !isWebAddress(value) || url->text() == Client::kOwnServer)
         throw std::invalid_argument("--server needs another server's address, with http:// or https:// in front");
       // What a server has sent is found again by its address, so that needs a single spelling.
       o.server = url->text();
     }},
    {"--folder", "PATH", "keeps saved games, settings and the log there",
     [](Options& o, const std::string& value) { o.folder = value; }},
    {"--data-folder", "PATH", "the game's own files, when they are not in \"data\" beside the program",
     [](Options& o, const std::string& value) { o.data = value; }},
    {"--frames", "N", "ends after so many frames",
     [](Options& o, const std::string& value) { o.frames = numberOf<int>("--frames", value); }},
    {"--picture", "FILE", "writes the last frame as a PNG",
     [](Options& o, const std::string& value) { o.picture = value; }},
    {"--seed", "N", "of the general random generator",
     [](Options& o, const std::string& value) { o.seed = numberOf<std::uint64_t>("--seed", value); }},
    {"--tour", "FILE", "plays the steps in a file; most begin with a new player and no intro, so without --folder",
     [](Options& o, const std::string& value) { o.tour = value; }},
    {"--monkey", "SEED", "taps at random, after the tour if there is one",
     [](Options& o, const std::string& value) { o.monkey = numberOf<std::uint64_t>("--monkey", value); }},
    {"--taps", "N", "of the monkey (1000)",
     [](Options& o, const std::string& value) { o.taps = numberOf<int>("--taps", value); }},
    {"--out", "FOLDER", "where the pictures of a tour and the list of the monkey's actions go",
     [](Options& o, const std::string& value) { o.out = value; }},
};

}  // namespace

// Starts from the defaults in Options, so what the line doesn't mention keeps them, such as 1000
// taps. The seeds are optional values, so a given seed of 0 differs from none at all.
Options Options::read(const std::vector<std::string>& line) {
  Options options;
  readCommandLine<Options>(line, kOptions, options);
  return options;
}

std::string Options::usage() { return "qel [options]\n" + helpFor<Options>(kOptions); }

}  // namespace qel
