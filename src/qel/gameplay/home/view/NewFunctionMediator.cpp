#include "qel/gameplay/home/view/NewFunctionMediator.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/develop/model/hero/QualityName.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

/// What the player has done to unlock the function, as a sentence.
std::string reason(World& world, const Value& condition) {
  const Strings& strings = world.strings();
  if (condition.has("LEVEL")) return strings.get("PlayerLevelUp_Text8", Value::map({{"leve", condition["LEVEL"]}}));
  const Stages& stages = world.get<Stages>();
  if (const BaseStagePoint* point = stages.getPointById(condition["STAGE"].view()))
    return strings.get("PlayerLevelUp_Text7", Value::map({{"stage", stages.pointNumber(*point)}}));
  if (condition.has("QUALITY"))
    return strings.get("PlayerLevelUp_Text10",
                       Value::map({{"quality", qualityName(world, condition["QUALITY"].asInt())}}));
  return {};
}

}  // namespace

void NewFunctionMediator::enterWithData(const NewFunction& data) {
  const UnlockSystemRow& function = world().config().row<UnlockSystemRow>(data.id);
  std::string icon = function.icon;
  for (const HomeEntrance* entrance : get<HomeEntrances>().all())
    // Shows the icon of the entrance, so that the player recognises the entrance on the home screen.
    if (entrance->unlock == data.id) icon = entrance->icon;
  view().child<Sprite>("main.icon").setPicture(Pictures::icon(icon, 110));
  setText("main.title", text(function.name));
  setText("main.desc", text(function.desc));
  const std::string output = world().strings().find("Unlock_" + data.id + "_Output").value_or("");
  child("main.output").setVisible(!output.empty());
  setText("main.output", output);
  setText("main.reason", reason(world(), function.condition));
  get<Audio>().play("Se_NewFunction");
  const std::string link = function.link;
  setText("main.btn_ok", text(link.empty() ? "NewFunction_OK" : "NewFunction_Go"));
  // With a link the main button leads to the function, so there is also a button that only closes the popup.
  child("main.btn_close").setVisible(!link.empty());
  onTap("main.btn_close", [this] { close(); });
  onTap("main.btn_ok", [this, link] {
    close();
    if (link.empty()) return;
    notifyWaiting("follow_newsystem_view");
    openLink(link);
  });
  after(1, [this] { _isRead = true; });
}

void NewFunctionMediator::onTouchMaskLayer() {
  if (_isRead) close();
}

}  // namespace qel
