#include "qel/gameplay/home/controller/NewFunctions.h"

#include <algorithm>
#include <optional>

#include "config/ConfigReader.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"

namespace qel {

namespace {
constexpr const char* kBegun = "NewFunctions";
std::string noteOf(const std::string& function) { return "NewFunction_" + function; }
}  // namespace

std::vector<std::string> NewFunctions::open() const {
  std::vector<std::string> functions;
  const auto add = [&](const std::string& function) {
    const bool known = std::find(functions.begin(), functions.end(), function) != functions.end();
    if (!function.empty() && !known && SystemKeeper(world()).isUnlock(function)) functions.push_back(function);
  };
  for (const HomeEntrance* entrance : get<HomeEntrances>().all()) add(entrance->unlock);
  for (const std::string& function : world().config().getKeysOfTable("UnlockSystem"))
    if (world().config().getRecordById("UnlockSystem", function).has("UnlockOrder")) add(function);
  return functions;
}

void NewFunctions::remember(const std::vector<std::string>& functions) const {
  Value notes = Value::map({{kBegun, 1}});
  for (const std::string& function : functions) notes.set(noteOf(function), 1);
  get<CustomDataSystem>().setValues(PrefixType::kGlobal, notes);
}

std::vector<std::string> NewFunctions::due() const {
  std::vector<std::string> functions = open();
  const auto& notes = get<CustomDataSystem>();
  if (!notes.has(PrefixType::kGlobal, kBegun)) {
    remember(functions);
    return {};
  }
  std::erase_if(functions,
                [&](const std::string& function) { return notes.has(PrefixType::kGlobal, noteOf(function)); });
  return functions;
}

void NewFunctions::tellAll(std::function<void(const std::string&)> shown) {
  const std::vector<NewFunction> notes = notesFor(due());
  // The last one shown first lies at the bottom, so they are shown from the end.
  for (auto note = notes.rbegin(); note != notes.rend(); ++note)
    popup(kNewFunctionView, *note, [this, shown, note = *note](const None&) {
      std::vector<std::string> told{note.id};
      told.insert(told.end(), note.others.begin(), note.others.end());
      remember(told);  // only now: whoever goes elsewhere from the first note has not seen the others
      if (shown) std::for_each(told.begin(), told.end(), shown);
    });
}

/// What leads on at once has a note of its own. Other doors share one: nobody likes to tap through a list.
std::vector<NewFunction> NewFunctions::notesFor(const std::vector<std::string>& functions) const {
  std::vector<NewFunction> notes;
  std::optional<std::size_t> shared;
  for (const std::string& function : functions) {
    const bool leadsOn = !world().config().getDataByNameIdAndKey("UnlockSystem", function, "Link").text().empty();
    if (!leadsOn && shared) {
      notes[*shared].others.push_back(function);
      continue;
    }
    if (!leadsOn) shared = notes.size();
    notes.push_back({function});
  }
  return notes;
}

void tellNewFunctions(Client& client) { client.get<NewFunctions>().tellAll({}); }
bool hasNewFunctions(Client& client) { return !client.get<NewFunctions>().due().empty(); }

}  // namespace qel
