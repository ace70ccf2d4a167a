#include "qel/gameplay/home/controller/NewFunctions.h"

#include <algorithm>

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
  const std::vector<std::string> functions = due();
  if (functions.empty()) return;
  remember(functions);
  // The last one shown first lies at the bottom, so they are shown from the end.
  for (auto function = functions.rbegin(); function != functions.rend(); ++function)
    popup(kNewFunctionView, {*function}, [shown, id = *function](const None&) {
      if (shown) shown(id);
    });
}

void tellNewFunctions(Client& client) { client.get<NewFunctions>().tellAll({}); }
bool hasNewFunctions(Client& client) { return !client.get<NewFunctions>().due().empty(); }

}  // namespace qel
