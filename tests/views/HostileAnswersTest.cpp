// Screens get answers in which the server has changed everything of a kind.
#include <gtest/gtest.h>

#include "common/Json.h"
#include "common/Log.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/ViewRegistry.h"
#include "support/ChangeContent.h"
#include "support/ExperiencedPlayer.h"

namespace qel {
namespace {

/// A copy in which each number or text, whichever `with` is, is replaced by it; an empty list empties all lists.
Value changed(const Value& honest, const Value& with) {
  if (honest.isList() && with.isList()) return with;
  if (honest.isList()) {
    Value list = Value::list();
    for (const Value& item : honest.items()) list.push(changed(item, with));
    return list;
  }
  if (!honest.isMap()) return honest.kind() == with.kind() ? with : honest;
  Value map = Value::map();
  for (const auto& [key, value] : honest.members())
    map.set(std::string(key), key == "resCode" ? value : changed(value, with));
  return map;
}

struct HostileAnswers : testing::TestWithParam<Value> {};

TEST_P(HostileAnswers, AreSurvivedByEveryScreen) {
  Log::setSink([](auto, auto, auto) {});
  ExperiencedPlayer home;
  bool spoils = false;
  TestOptions options;
  options.role = "1_1";
  options.sharesServerOf = &home;
  options.changeMessage = changeContent([&](const Envelope& message) -> std::optional<std::string> {
    if (!spoils) return {};
    return writeJson(changed(parseJson(message.content).value, GetParam()));
  });
  TestClient client({}, options);
  spoils = true;
  for (const ViewInfo* view : home.client().views().all()) {
    if (view->kind != ViewKind::Area && view->kind != ViewKind::Popup) continue;
    try {
      client.open(view->name).run(0.5);
    } catch (const UnfitMessage&) {
      // The program tells the player that the server talks nonsense, and leads to the login.
    }
  }
  Log::setSink({});
}

INSTANTIATE_TEST_SUITE_P(All, HostileAnswers,
                         testing::Values(Value(-1), Value(9e15), Value(std::string(3000, 'x') + "<b>"), Value::list()));

}  // namespace
}  // namespace qel
