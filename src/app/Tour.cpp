/*
 * Reads a JSON list of steps and plays them in order through an AutoPlayer. The constructor checks
 * the name of each step against the table in steps(), so a misspelled one is told before anything
 * is played. play() then takes the function from the same table and hands it the value beside the
 * name and also the whole step, where some look for further settings. Exceptions from a step leave
 * as a TourError that names the file and the step.
 */
#include "app/Tour.h"

#include <map>
#include <stdexcept>

#include "app/AutoPlayer.h"
#include "common/File.h"
#include "common/Json.h"
#include "engine/Node.h"
#include "engine/Stage.h"
#include "qel/base/Client.h"
#include "qel/base/View.h"

namespace qel {

namespace {

using Play = void (*)(AutoPlayer&, const Tour::Helpers&, const Value& what, const Value& step);

Vec2 point(const Value& pair) {
  return {static_cast<float>(pair.at(0).number()), static_cast<float>(pair.at(1).number())};
}

// A list is a point, and anything else is a name for the AutoPlayer to look up. After a tap on a
// point, the wait keeps the next step from starting in the middle of an animation.
void tap(AutoPlayer& player, const Value& what) {
  if (!what.isList()) return player.tap(what.view());
  player.tap(point(what));
  player.waitUntilStill();
}

void press(AutoPlayer& player, const Value& what) {
  // The names have to match exactly, so "back" is refused.
  static const std::map<std::string_view, Key> keys{
      {"Back", Key::Back}, {"Enter", Key::Enter}, {"Backspace", Key::Backspace}, {"Delete", Key::Delete}};
  const auto key = keys.find(what.view());
  if (key == keys.end()) throw std::runtime_error("there is no key \"" + what.text() + "\"");
  player.client().stage().key(key->second);
  player.waitUntilStill();
}

void open(AutoPlayer& player, const Value& what) {
  const auto route = Route::fromLink(what.view());
  if (!route) throw std::runtime_error("\"" + what.text() + "\" is no link");
  player.client().open(*route);
  player.waitUntilStill();
}

// Without a path this waits for the text to appear. With a path it compares at once and exactly:
// "3" doesn't match "3/10", and a text that changes late needs a "wait" step before.
void expect(AutoPlayer& player, const Value& what) {
  const std::string text = what["text"].text();
  if (!what.contains("path")) return player.wait(text);
  const std::string path = what["path"].text();
  const std::string found = player.text(path);
  if (found != text) throw std::runtime_error(path + " shows \"" + found + "\" instead of \"" + text + "\"");
}

/// Taps whatever is there of `what`, again and again, as in a battle.
void playUntil(AutoPlayer& player, std::string_view end, const Value& what, double pause) {
  // Only the pauses count towards this limit, not what the taps take. With a pause of 0.25 the
  // check lets 961 rounds pass, because 240 itself is not yet too long.
  constexpr double kTimeout = 240;
  for (double waited = 0; !player.find(end); waited += pause) {
    // Throws, and tells what is on the screen instead.
    if (waited > kTimeout) player.wait(end, 0);
    // Looks for `end` again before each name, because the tap before may have brought it. Then the
    // other names are skipped, so that no tap lands on the screen that was waited for. Each node
    // is also sought just before its tap, as an earlier tap may have removed it.
    for (const Value& name : what.items())
      if (const Node* node = player.find(end) ? nullptr : player.find(name.view()))
        player.tap(node->worldBounds().center());
    player.run(pause);
  }
  player.waitUntilStill();
}

// Built at the first call and kept, since both the constructor and play() use it. The functions
// share one signature, so each takes the helpers and the whole step even if it needs neither.
const std::map<std::string_view, Play>& steps() {
  static const std::map<std::string_view, Play> all{
      {"wait", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { p.wait(what.view()); }},
      {"tap", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { tap(p, what); }},
      {"try",
       [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) {
         // Looks just once, without waiting; when nothing is found, the step counts as done.
         if (p.find(what.view())) tap(p, what);
       }},
      {"until", [](AutoPlayer& p, const Tour::Helpers&, const Value& what,
                   const Value& step) { playUntil(p, what.view(), step["try"], step["pause"].number(0.25)); }},
      {"drag", [](AutoPlayer& p, const Tour::Helpers&, const Value& what,
                  const Value& step) { p.drag(what.view(), point(step["by"])); }},
      {"type", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { p.type(what.view()); }},
      {"key", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { press(p, what); }},
      {"open", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { open(p, what); }},
      {"run", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { p.run(what.number()); }},
      {"expect", [](AutoPlayer& p, const Tour::Helpers&, const Value& what, const Value&) { expect(p, what); }},
      {"have",
       [](AutoPlayer& p, const Tour::Helpers& helpers, const Value& what, const Value&) {
         // Sets all values first and waits once after them.
         for (const auto& [path, value] : what.members()) helpers.have(path, value);
         p.waitUntilStill();
       }},
      {"shot",
       [](AutoPlayer&, const Tour::Helpers& helpers, const Value& what, const Value&) { helpers.shot(what.text()); }},
  };
  return all;
}

}  // namespace

// Both an unreadable file and bad JSON become a TourError, which lets a caller tell a fault in the
// tour from one in the game. The file's path becomes the tour's name in later messages.
Tour Tour::read(const std::string& file) {
  const auto content = readFile(file);
  if (!content) throw TourError("The tour " + file + " can't be read");
  JsonResult read = parseJson(*content);
  if (!read) throw TourError("The tour " + file + ": " + read.error);
  return Tour(std::move(read.value), file);
}

Tour::Tour(Value list, std::string name) : _steps(std::move(list)), _name(std::move(name)) {
  // Checks the members and not the parameters, which have been moved from by now.
  if (!_steps.isList()) throw TourError("The tour " + _name + " is no list of steps");
  for (std::size_t i = 0; i < _steps.size(); ++i) {
    const Value& step = _steps.at(i);
    // The tests build on each other: only a map that isn't empty has a first member to look up.
    if (!step.isMap() || step.empty() || !steps().contains(step.members().begin().at->name()))
      fail(i, "there is no such step");
  }
}

// Counts from 1 for the reader, so index 0 is told as "step 1", followed by the step as JSON.
void Tour::fail(std::size_t step, const std::string& why) const {
  throw TourError(_name + ", step " + std::to_string(step + 1) + " " + writeJson(_steps.at(step)) + ": " + why);
}

void Tour::play(AutoPlayer& player, const Helpers& helpers) const {
  for (std::size_t i = 0; i < _steps.size(); ++i) {
    // The first member decides what the step is: with "until" in front, "try" is a setting of it,
    // but with "try" in front the step would be a "try".
    const auto& [name, what] = *_steps.at(i).members().begin();
    try {
      // at() finds the name, because the constructor has let only known ones through.
      steps().at(name)(player, helpers, what, _steps.at(i));
    } catch (const std::exception& error) {
      // The first step that fails ends the tour, since the later ones count on the screen it
      // should have reached.
      fail(i, error.what());
    }
  }
}

}  // namespace qel
