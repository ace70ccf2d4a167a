// What a server sends to a client. An input is a list of steps, {"open": "bagView", "taps": 3, "hears": [[7, -1]]}: the
// view that the player opens, the seed of some taps in it, and which values of the server's next messages are replaced,
// here the seventh of the first message by -1.
#include "app/Monkey.h"
#include "common/File.h"
#include "common/Json.h"
#include "fuzz/guided/Guided.h"
#include "fuzz/guided/Screen.h"
#include "qel/base/ViewRegistry.h"
#include "support/ChangeContent.h"
#include "support/ExperiencedPlayer.h"

namespace qel {
namespace {

std::size_t countOf(const Value& whole) {
  std::size_t count = 1;
  for (const Value& item : whole.items()) count += countOf(item);
  for (const auto& [key, item] : whole.members()) count += countOf(item);
  return count;
}

/// A copy in which `other` stands in place of the value with this number, counted from the outside to the inside.
Value replaced(const Value& whole, std::size_t& number, const Value& other) {
  if (number-- == 0) return other;
  Value copy = whole.isList() ? Value::list() : whole.isMap() ? Value::map() : whole;
  for (const Value& item : whole.items()) copy.push(replaced(item, number, other));
  for (const auto& [key, item] : whole.members()) copy.set(key, replaced(item, number, other));
  return copy;
}

// What the input wants of the next messages, and how many have been changed so far. Messages may still be on their way
// when a visit has ended.
Value hears;
std::size_t heard = 0;

class Visit {
 public:
  Visit() : _client({}, options()) {}

  void play(const Value& step) {
    hears = step["hears"];
    heard = 0;
    const bool isWell = runOrRecover(_client, [&] {
      if (const ViewInfo* view = _client.client().views().find(step["open"].view())) {
        Route route;
        route.view = view->name;
        route.payload = view->sample;
        _client.client().open(route);
      }
      _client.run(0.5);
      Monkey(_client.hand(), static_cast<std::uint64_t>(step["taps"].asInt())).play(2);
    });
    hears = {};
    if (isWell) return;
    for (int frame = 0; frame < 30; ++frame) runOrRecover(_client, [&] { _client.step(); });
    isOver = true;
  }

  // The player has been led home or to the login.
  bool isOver = false;

 private:
  static ExperiencedPlayer& home() {
    static ExperiencedPlayer& one = *new ExperiencedPlayer;
    return one;
  }
  TestOptions options() {
    TestOptions options;
    options.role = "1_1";
    options.sharesServerOf = &home();
    options.changeMessage = changeContent([](const Envelope& message) -> std::optional<std::string> {
      const Value& change = hears.at(heard);
      if (change.isNull()) return {};
      ++heard;
      const Value content = parseJson(message.content).value;
      std::size_t number = static_cast<std::size_t>(std::abs(change.at(0).integer())) % countOf(content);
      return writeJson(replaced(content, number, change.at(1)));
    });
    return options;
  }

  TestClient _client;
};

}  // namespace

std::vector<std::string> seeds() {
  TestClient client;
  std::vector<std::string> all;
  for (const ViewInfo* view : client.client().views().all())
    if (view->kind == ViewKind::Area || view->kind == ViewKind::Popup)
      all.push_back(writeJson(Value::list(
          {Value::map({{"open", view->name}, {"taps", 1}, {"hears", Value::list({Value::list({9, 1})})}})})));
  return all;
}

/// A visit goes on from input to input. All of it since its beginning is an input, too, and lies in "visit.json".
void tryOut(std::string_view input) {
  constexpr std::size_t kSteps = 50;
  static std::unique_ptr<Visit> visit;
  static Value played;
  const JsonResult read = parseJson(input);
  for (const Value& step : read.value.items()) {
    if (!visit || visit->isOver || played.size() > kSteps) {
      visit = nullptr;
      visit = std::make_unique<Visit>();
      played = Value::list();
    }
    played.push(step);
    writeFile("visit.json", writeJson(played));
    visit->play(step);
  }
}

}  // namespace qel
