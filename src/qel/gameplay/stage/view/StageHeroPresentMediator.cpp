/*
 * Presents the next hero to be won and gives one button two uses: it claims the hero if the point
 * has been reached, and otherwise just closes the view. The state is read once on entering, so the
 * words and the button always agree.
 */
#include "qel/gameplay/stage/view/StageHeroPresentMediator.h"

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "protocol/stage.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/stage/model/HeroPresents.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/service/StageService.h"

namespace qel {

void StageHeroPresentMediator::enterWithData() {
  const HeroPresents presents(world());
  const std::string id = presents.current();
  // With no present left there is nothing to show. The delay lets this method return before the
  // view closes.
  if (id.empty()) return after(0, [this] { close(); });
  const auto config = presents.getConfig(id);
  const std::string hero = config["Hero"].text();
  const HeroBaseRow& base = world().config().row<HeroBaseRow>(hero);
  child("main.figure").make<Figure>(hero, 1.2f).setTouchable(false);
  setText("main.words.name", text(base.name));
  const BaseStagePoint* point = world().get<Stages>().getPointById(config["Point"].view());
  const bool reached = presents.isReached(id);
  // Serves all four sentences below; `num` is the number of pieces given for a hero the player
  // already owns.
  const Value where = Value::map({{"name", point ? world().get<Stages>().pointNumber(*point) : ""},
                                  {"num", HeroGrowth(world()).piecesForOwned(hero).amount}});
  const char* news = reached ? "Stage_HeroPresent_Here" : "Stage_HeroPresent_When";
  const char* newsOfDouble = reached ? "Stage_HeroPresent_DoubleHere" : "Stage_HeroPresent_Double";
  // Two questions choose the sentence: is the point reached, and is the hero owned? An owned hero
  // whose point is still ahead gives Stage_HeroPresent_Double.
  setText("main.words.what", text(world().get<HeroList>().hasHero(hero) ? newsOfDouble : news, where));
  setText("main.words.btn_get", text(reached ? "Stage_HeroPresent_Get" : "Common_OK"));
  onTap("main.words.btn_get", [this, id, reached] {
    if (!reached) return close();
    // The view stays open until the reply brings the rewards.
    get<StageService>().ask(protocol::stage::kGetHeroPresent, {id}, bind([this](const protocol::stage::Given& given) {
                              popup(kGetRewardView, {.rewards = given.rewards.read()});
                              close();
                            }));
  });
}

}  // namespace qel
