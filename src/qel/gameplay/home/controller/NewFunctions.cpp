#include "qel/gameplay/home/controller/NewFunctions.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/home/api.h"

namespace qel {

namespace {
// The key of the custom data which says that this player's unlocked functions have been noted before.
constexpr const char* kHasNotesKey = "NewFunctions";
// Seconds for which the tip with the names of functions stays after the time that it takes to read.
constexpr float kExtraSeconds = 3;
// How many functions a tip names when many were unlocked at once. The others only get a red point.
constexpr std::size_t kMostNamed = 5;
/// The key of the custom data which says that the function was announced.
std::string announcedNote(const std::string& function) { return "NewFunction_" + function; }
}  // namespace

std::vector<std::string> NewFunctions::unlocked() const {
  std::vector<std::string> functions;
  const auto add = [&](const std::string& function) {
    const bool known = std::ranges::find(functions, function) != functions.end();
    if (!function.empty() && !known && SystemKeeper(world()).isUnlock(function)) functions.push_back(function);
  };
  for (const HomeEntrance* entrance : get<HomeEntrances>().all()) add(entrance->unlock);
  for (const UnlockSystemRow& function : world().config().rows<UnlockSystemRow>())
    if (function.unlockOrder > 0) add(function.id);
  return functions;
}

void NewFunctions::remember(const std::vector<std::string>& functions) const {
  Value notes = Value::map({{kHasNotesKey, 1}});
  for (const std::string& function : functions) notes.set(announcedNote(function), 1);
  get<CustomDataSystem>().setValues(PrefixType::kGlobal, notes);
}

std::vector<std::string> NewFunctions::due() const {
  std::vector<std::string> functions = unlocked();
  const auto& notes = get<CustomDataSystem>();
  if (!notes.has(PrefixType::kGlobal, kHasNotesKey)) {
    remember(functions);
    return {};
  }
  std::erase_if(functions,
                [&](const std::string& function) { return notes.has(PrefixType::kGlobal, announcedNote(function)); });
  return functions;
}

NewFunctions::NewFunctions(Client& client) : Actor(client) {
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& view) {
    if (view.view == "battlePlayer") _hasShownPopup = false;
    // Quests lead to a function's view as well, so each view that is shown counts as a visit.
    if (const auto* shown = this->client().views().find(view.view)) get<HomeEntrances>().noteVisit(shown->unlock);
    for (const UnlockSystemRow& function : world().config().rows<UnlockSystemRow>()) {
      const auto linked = Route::fromLink(function.link);
      // A function isn't announced when the player is already on the view to which its link leads. A link with more
      // than a view type leads to a certain page of the view, which need not be the page that is shown.
      if (linked && linked->view == view.view && linked->payload.link().size() <= 1) forget(function.id);
    }
  });
}

void NewFunctions::tell(const Shown& shown) {
  std::vector<std::string> functions = due();
  const auto linked = std::ranges::find_if(functions, [this](const std::string& function) {
    return !world().config().row<UnlockSystemRow>(function).link.empty();
  });
  if (linked == functions.end() || std::exchange(_hasShownPopup, true)) return nameFunctions(functions, shown);
  const std::string first = *linked;
  functions.erase(linked);
  // The tip with the other functions comes when the popup has closed, because it would lie over the popup.
  popup(kNewFunctionView, {first}, [this, shown, functions, first](const None&) {
    remember({first});
    if (shown) shown(first);
    nameFunctions(functions, shown);
  });
}

void NewFunctions::nameFunctions(const std::vector<std::string>& functions, const Shown& shown) {
  if (functions.empty()) return;
  const std::size_t named = functions.size() > kMostNamed + 1 ? kMostNamed : functions.size();
  std::string names;
  for (std::size_t i = 0; i < named; ++i)
    names += (names.empty() ? "" : ", ") + text(world().config().row<UnlockSystemRow>(functions[i]).name);
  showTip(text(named < functions.size() ? "NewFunction_ManyDoors" : "NewFunction_Doors",
               Value::map({{"names", names}, {"num", functions.size() - named}})),
          kExtraSeconds);
  remember(functions);
  for (const std::string& function : functions)
    get<CustomDataSystem>().setValue(PrefixType::kGlobal, newEntranceNote(function), 1);
  if (shown) std::ranges::for_each(functions, shown);
}

void NewFunctions::forget(const std::string& function) const {
  if (!function.empty() && std::ranges::count(due(), function) > 0) remember({function});
}

void tellNewFunctions(Client& client) { client.get<NewFunctions>().tell({}); }
bool hasNewFunctions(Client& client) { return !client.get<NewFunctions>().due().empty(); }
void forgetNewFunction(Client& client, const std::string& function) { client.get<NewFunctions>().forget(function); }

}  // namespace qel
