/*
 * Fills the popups that open during a run and at its end. Requests and finds on the map turn a tap
 * into an action for the grid, send it and close; the bag, the rules, the lost fight and the
 * achievements mostly display what they are given. The notice and the end-of-run popup keep state
 * between taps: _data.bKeep holds the notice open until the player can pay, and _shown tells
 * whether the end-of-run popup shows a final result or still asks.
 */
#include "qel/gameplay/myth/view/MythPanels.h"

#include <filesystem>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The view has places named option1 to option3, and each is filled or hidden.
constexpr int kOptions = 3;

/// Who asks, or what stands there.
void showWho(Node& place, const Value& img, float scale) {
  // A "HERO" value names a model and becomes an animated figure; with other types the value is
  // taken as a picture name.
  if (img["type"].view() != "HERO") {
    auto& picture = place.add(std::make_unique<Sprite>(Pictures::icon(img["value"].view(), 220)));
    picture.setTouchable(false).setPosition(0, 110);
    return;
  }
  Figure& figure = place.make<Figure>(img["value"].view(), scale);
  figure.setTouchable(false);
  figure.play("stand", true);
}

}  // namespace

// --- requests

void MythInteractiveMediator::enterWithData(const GridPanel& data) {
  // Kept beyond this call, because choose reads the position and the kind of request from it when
  // an answer is tapped.
  _panel = data.panel;
  _actions = data.actions;
  const std::string name = _panel["name"].text();
  child("main.name_bg").setVisible(!name.empty());
  setText("main.name_bg.name", text(name));
  setText("main.request.desc", text(_panel["desc"].view()));
  showWho(child("main.hero"), _panel["img"], 1.72f);
  // Of each option's costs only the first entry is shown.
  for (int number = 1; number <= kOptions; ++number)
    showOption(number, _panel["option"].at(static_cast<std::size_t>(number) - 1),
               _panel["cost"].at(static_cast<std::size_t>(number) - 1).at(0));
}

void MythInteractiveMediator::showOption(int number, const Value& option, const Value& cost) {
  const std::string path = "main.options.option" + std::to_string(number);
  child(path).setVisible(option.isText());
  // A place without an option is hidden and gets neither text nor a tap handler.
  if (!option.isText()) return;
  setText(path + ".btn", text(option.view()));
  child(path + ".btn.cost").setVisible(cost.isMap());
  if (cost.isMap()) {
    view()
        .child<Sprite>(path + ".btn.cost.cost_icon")
        .setPicture(Pictures::icon(RewardSystem(world()).getPicture(readFields<Reward>(cost)), 26));
    setText(path + ".btn.cost.cost_num", cost["amount"].text());
  }
  onTap(path + ".btn", [this, number] { choose(number); });
}

void MythInteractiveMediator::choose(int number) {
  // Two kinds of request share this popup, and the action type and the parameter name have to
  // match. A tap on the second answer sends {"index": 2} for a select panel and {"option": 2}
  // otherwise; the number counts from 1 in both.
  const bool suitcases = _panel["select"].boolean();
  const GridPos pos = GridPos::of(static_cast<int>(_panel["pos"].integer()));
  // Without a receiver for actions, a tap just closes the popup.
  if (_actions) {
    _actions->add(suitcases ? ActionType::kSelectType : ActionType::kOptionSelectType, pos,
                  Value::map({{suitcases ? "index" : "option", number}}));
    _actions->syncActions();
  }
  close();
}

// --- what was found

void MythGetRewardPanelMediator::enterWithData(const GridPanel& data) {
  const Value& panel = data.panel;
  setText("main.words.desc", text(panel["desc"].view()));
  Node& head = child("main.words.head");
  if (panel["img"]["type"].view() == "HERO")
    head.add(makePortrait(panel["img"]["value"].view(), head.size().width))
        .setPosition(head.size().width / 2, head.size().height / 2);
  for (const Reward& reward : readFields<Rewards>(panel["rewards"])) {
    Node& cell = child("main.rewards").add(child("reward_cell").clone());
    cell.child<Sprite>("icon").setPicture(Pictures::icon(RewardSystem(world()).getPicture(reward), 108));
    cell.child<Label>("count").setText(std::to_string(reward.amount));
  }
  // The handler holds its own copy of data, since the reference passed in need not outlive this
  // call.
  onTap("main.btn_take", [this, data] { take(data); });
}

void MythGetRewardPanelMediator::take(const GridPanel& data) {
  if (data.actions) {
    // The position tells which cell the reward is taken from. The action is queued first and sent
    // by syncActions.
    data.actions->add(ActionType::kTakeRewardType, GridPos::of(static_cast<int>(data.panel["pos"].integer())));
    data.actions->syncActions();
  }
  close();
}

// --- a lost fight

void MythBattleAccountMediator::enterWithData(const MythAccount& data) {
  // Rounds up, so an enemy with a sliver of health left never reads as 0: a rate of 0.003 becomes
  // 1.
  const std::string rate =
      text("Myth_Hp_Rate", Value::map({{"rate", static_cast<int>(std::ceil(data.enemyHpRate * 100))}}));
  setText("main.left", text("Myth_Account_Left", Value::map({{"count", data.enemyCount}, {"health", rate}})));
  // The popup closes before the callback runs, and the callback may be empty.
  onTap("main.btn_ok", [this, closed = data.closeCallback] {
    close();
    if (closed) closed();
  });
}

// --- pockets

void MythBagMediator::enterWithData() {
  MythPlayer& player = get<MythSystem>().getMythGame().getMythPlayer();
  Figure& lead = child("main.hero").make<Figure>(player.getFighterBook().getMainHeroId(), 1.42f);
  lead.setTouchable(false).setZ(-1);
  lead.setFace("sly", "smirk");
  // These are pointers to the bag's own items, and the tap handlers below keep them, so the items
  // must stay in place while the popup is open.
  std::vector<const MythItem*> items;
  for (const auto& [key, item] : player.getBag().getItems())
    if (item.getBShowInBag()) items.push_back(&item);
  constexpr std::size_t kPockets = 8;
  // Items fill the eight pockets in the order of the bag, skipping those not meant to be shown. A
  // pocket left over shows "coatLint" and gets no tap handler.
  for (std::size_t i = 0; i < kPockets; ++i) {
    Node& pocket = child("main.list.cell" + std::to_string(i + 1));
    const MythItem* item = i < items.size() ? items[i] : nullptr;
    for (const char* part : {"icon", "count"}) pocket.child(part).setVisible(item);
    pocket.child("coatLint").setVisible(!item);
    if (!item) continue;
    pocket.child<Sprite>("icon").setPicture(Pictures::icon(item->getConfig()["Icon"].view(), 84));
    pocket.child<Label>("count").setText(std::to_string(item->getAmount()));
    onTap(pocket, [this, item, &pocket] {
      pocket.child("icon").run(jumpBy(0.3f, {0, 0}, 20, 1));
      showItem(item);
    });
  }
  // The first item is described at once; with an empty bag, null brings up the texts for that
  // case.
  showItem(items.empty() ? nullptr : items.front());
}

void MythBagMediator::showItem(const MythItem* item) {
  setText("main.item.name", item ? item->getItemName() : text("Myth_Bag_Title"));
  setText("main.item.desc", text(item ? item->getConfig()["Desc"].text() : "Myth_Bag_Empty"));
}

void MythRuleMediator::enterWithData() {
  for (const Value& rule : world().config().constant("Myth_Rule").items()) {
    Node& row = child("main.rules").add(child("rule").clone());
    row.child<Label>("text").setText(text(rule.view()));
  }
}

// --- finds

void MythShowDpAchieveMediator::enterWithData(const MythShownFinds& data) {
  _finds = data.finds;
  onTap("main.btn_ok", &MythShowDpAchieveMediator::showNext);
  showNext();
}

void MythShowDpAchieveMediator::showNext() {
  // _shown counts the finds already shown and is also the index of the next. With two finds,
  // entering shows the first, one tap the second, and another tap closes. An empty list closes at
  // once.
  if (_shown == _finds.size()) return close();
  const Value& find = world().config().getRecordById("MythDPTask", _finds[_shown++]);
  // Only the bare file name is used: "a/b/moth.png" would give "moth".
  const std::string icon = std::filesystem::path(find["Icon"].text()).stem().string();
  view().child<Sprite>("main.icon").setPicture(Pictures::icon(icon, 96));
  setText("main.dp_name", text(find["Name"].view()));
  setText("main.dp_desc", world().get<Conditionkeeper>().getConditionDesc(find["Condition"].at(0)));
  setText("main.worth.score", text("Myth_Sweep_Dp_Score_Text", Value::map({{"num", find["Score"]}})));
}

// --- questions

void MythCommonNoticeMediator::enterWithData(const MythNotice& data) {
  _data = data;
  setText("main.title", data.title);
  setRichText("main.words.showStr", data.showStr);
  setText("main.buttons.sure_btn", data.surBtnName);
  setText("main.buttons.cancel_btn", data.cancelBtnName);
  child("main.btn_close").setVisible(!data.bHideClose);
  // Both ways out close the popup; tell decides whether the cancel callback runs before that.
  const auto cancel = [this](bool tell) {
    if (tell && _data.cancelBtnCallback) _data.cancelBtnCallback();
    close();
  };
  // With bBackBtnClose set, the close button doesn't count as an answer and skips the cancel
  // callback.
  onTap("main.btn_close", [this, cancel] { cancel(!_data.bBackBtnClose); });
  onTap("main.buttons.cancel_btn", [cancel] { cancel(true); });
  onTap("main.buttons.sure_btn", [this] {
    // Both bKeep and the callback are copied out of _data before the call, because what the
    // callback sets off may change _data. The popup then acts on the state at the time of the tap.
    const bool stays = _data.bKeep;
    if (const auto sure = _data.sureBtnCallback) sure();
    if (!stays) close();
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MythCommonNoticeMediator::refresh);
}

/// It stays until the player can pay for the next revive.
void MythCommonNoticeMediator::refresh() {
  // Once bKeep is cleared, later updates change nothing and the text stays.
  if (!_data.bKeep) return;
  const std::int64_t price = _system.getMythGame().getCurReviveCost();
  // At a price of 50, a player with 30 diamonds keeps the popup open after a tap on the sure
  // button. With 60 the text changes and bKeep is cleared, so the next such tap closes it.
  const bool enough = world().get<Bag>().count(CurrencyIdKind::kDiamond) >= price;
  setRichText("main.words.showStr", enough ? "Myth_REVIVE_TIP" : "Myth_CONT_REVIVE_TIP",
              Value::map({{"count", price}}));
  _data.bKeep = !enough;
}

// --- the end of a run

void MythWinGameMediator::enterWithData(const MythResult& data) {
  MythGame& game = _system.getMythGame();
  // The result's own map comes first, then that of the current game. If both are empty, "H001"
  // stands in as the model.
  const std::string map = data.mapId.empty() ? game.getMapId() : data.mapId;
  const std::string model = map.empty() ? "H001" : MythMap(world(), map).getShowModel();
  Figure& hero = child("main.hero_panel.hero").make<Figure>(model, 1.72f);
  hero.setTouchable(false);
  hero.setShown("weapon", false);
  onTap("main.sheet.sureBtn", &MythWinGameMediator::goHome);
  onTap("main.sheet.sure_panel.cancelBtn", [this] { close(); });
  onTap("main.sheet.sure_panel.sureBtn", [this] {
    popup(kMythCommonNoticeView, {.title = text("MYTH_NEW_TIP1"),
                                  .showStr = text("MYTH_NOTICE_FAIL_REVIVE"),
                                  .surBtnName = text("MYTH_GAME_SURE"),
                                  .cancelBtnName = text("MYTH_GAME_CANCEL"),
                                  .sureBtnCallback = bind([this] {
                                    _system.quitGame();
                                    close();
                                  })});
  });
  // If this event arrives while the popup is open, the final numbers replace those shown with the
  // question.
  mapEvent(EVT_MYTH_QUIT_GAME_SUCC, [this](const Value& result) { showResult(readFields<MythResult>(result)); });
  if (!data.bKeep) return showResult(data);
  // showResult fills in the numbers so far, but also marks the result as final and shows its title
  // and button. The lines after it take that back, so they must follow it.
  showResult({.win = true, .floor = game.getFloorLevel(), .kill = game.getKill()});
  _shown = false;
  for (const char* part : {"main.sheet.title_bg", "main.sheet.lost_bg", "main.sheet.sureBtn"})
    child(part).setVisible(false);
  child("main.sheet.sure_panel").setVisible(true);
}

// May run twice in one popup, first for the question and then for the result, so it sets each
// part's visibility both ways and empties the reward list before filling it.
void MythWinGameMediator::showResult(const MythResult& result) {
  _shown = true;
  setText("main.sheet.numbers.floor", text("MYTH_GET_FLOOR", Value::map({{"floor", result.floor}})));
  setText("main.sheet.numbers.score", text("MYTH_GET_SCORE", Value::map({{"score", result.kill}})));
  for (const char* part : {"main.sheet.title_bg", "main.hero_panel.quilt"}) child(part).setVisible(result.win);
  for (const char* part : {"main.sheet.lost_bg", "main.hero_panel.envelope", "main.hero_panel.homeEnvelopeBack"})
    child(part).setVisible(!result.win);
  child("main.sheet.sureBtn").setVisible(true);
  child("main.sheet.sure_panel").setVisible(false);
  Rewards rewards = result.rewards;
  // Entries with an amount of zero or less would otherwise show up as icons.
  std::erase_if(rewards, [](const Reward& reward) { return reward.amount <= 0; });
  Node& list = child("main.sheet.reward_panel.lisetView");
  list.removeChildren();
  get<IconFactory>().fill(list, rewards, {.size = 68});
  // On a win, five patches grow one after another: the first from 0.25 s, the fifth from 1.25 s to
  // 1.5 s.
  for (int floor = 1; result.win && floor <= 5; ++floor) {  // sewn on one by one
    Node& patch = child("main.hero_panel.quilt.floor" + std::to_string(floor));
    patch.setScale(0);
    patch.run(sequence({delay(0.25f * static_cast<float>(floor)), scaleTo(0.25f, 1).eased(Ease::outBack)}));
  }
}

void MythWinGameMediator::goHome() {
  get<Audio>().play("Se_Click_Common_1");
  // The reset comes before the switch, so the map view reads the game's data after it.
  _system.getMythGame().resetGameData();
  switchView(kMythMapView, {.isBackEntrance = true});
}

void MythWinGameMediator::onTouchMaskLayer() {
  // While the popup only asks whether to end the run, a tap outside is ignored; going home would
  // reset the game without an answer.
  if (_shown) goHome();
}

}  // namespace qel
