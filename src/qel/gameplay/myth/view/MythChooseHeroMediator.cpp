#include "qel/gameplay/myth/view/MythChooseHeroMediator.h"

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

bool isGuiding(const Actor& actor) { return actor.get<StoryDirector>().getGuideAgent().isGuiding(); }

}  // namespace

void MythChooseHeroMediator::enterWithData(const MythChoice& data) {
  _data = data;
  const GridElement* element = elementAt(GridPos::of(data.pos));
  if (!element) return close();
  for (const Value& id : element->record()["npcs"].items()) _heroes.push_back(id.text());
  _own = element->getType() == ElementType::KElementNpcCownedSel;
  setText("main.title.title", text(_own ? "MYTH_CHOOESE_TRAIN_HERO_TITLE" : "MYTH_CHOOESE_HERO_TITLE"));
  setText("main.title.desc", text(element->getStateEffect()["text"].view()));
  auto& list = view().child<ScrollView>("main.hero_list");
  for (std::size_t i = 0; i < _heroes.size(); ++i)
    fill(list.content().add(child("cell").clone()), static_cast<int>(i) + 1);
  constexpr float kThree = 3 * 350;
  bindWidget<ScrollArrows>("edges", {&list, kThree});
  child("edges.btn_close").setVisible(!isGuiding(*this));
  onTap("edges.btn_close", &MythChooseHeroMediator::onBack);
  mapEvent(EVT_MYTH_CHOOSE_HERO_INDEX, &MythChooseHeroMediator::chosen);
  showAfterSheet("main.hero_list");
}

void MythChooseHeroMediator::didFinishEnterTransition() {
  MythSheetMediator::didFinishEnterTransition();
  notifyWaiting("enter_myth_choose_hero_view");
}

void MythChooseHeroMediator::onTouchMaskLayer() {
  if (!_own) onBack();
}

void MythChooseHeroMediator::onBack() {
  if (!isGuiding(*this)) close();
}

void MythChooseHeroMediator::fill(Node& cell, int place) {
  const std::string& id = _heroes[static_cast<std::size_t>(place) - 1];
  const Value& row = world().config().getRecordById("MythEnemy", id);
  Figure& figure = cell.child("hero_panel.hero").make<Figure>(row["BattleModel"].view(), 1.52f);
  figure.setTouchable(false);
  figure.play("stand", true);
  cell.child<Sprite>("bg.names.herotype_icon").setPicture(Pictures::icon(row["Type"].view(), 30));
  cell.child<Label>("bg.names.name_text").setText(_system.getMythHeroName(id));
  cell.child<Label>("bg.names.rare").setText(text("Rarity_" + row["Rarity"].text()));
  cell.child<Label>("bg.pos_text").setText(text(row["RoleDesc"].view()));
  onTap(cell.child("inviteBtn"), [this, place] { invite(place); });
}

void MythChooseHeroMediator::invite(int place) {
  const std::string& id = _heroes[static_cast<std::size_t>(place) - 1];
  if (!_data.choose) return;
  if (_system.getMythGame().getMythPlayer().getFighterBook().getFighterById(id))
    return showTip(text("MYTH_HAVE_GET_HERO_TIP"));
  _index = place;
  popup(kMythChooseHeroInfoView, {.heroId = id});
}

void MythChooseHeroMediator::chosen() {
  if (!_data.choose || _index == 0) return;
  _data.choose(_index);
  notifyWaiting("myth_choose_hero_finish");
  close();
}

}  // namespace qel
