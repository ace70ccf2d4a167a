/*
 * Lets the player choose further tries, a portrait, his words or a camp, each in a popup of its
 * own. The popups for tries and words send nothing themselves: they hand the choice to their
 * opener through close(). The popups for portraits and camps send their requests directly. The
 * portrait popup also opens the one for words and passes changed words on to the arena.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/StringChecker.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/arena/view/ArenaViews.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

// --- more tries

void ArenaBuyTimeTipMediator::enterWithData(const BuyArenaTimes& data) {
  constexpr int kMany = 5;
  const AnyArena& arena = arenaOf(client(), data.type);
  const int tickets = arena.getTicketCount(), bought = arena.getBuyChallengeTimes();
  // A single ticket is enough to switch both buttons from diamonds to tickets.
  _useTicket = tickets > 0;
  // The price is summed try by try because the cost depends on how many were bought before. With
  // no tickets and 2 tries bought, it adds the costs for 2, 3, 4, 5 and 6. With 3 tickets, several
  // is 3.
  int several = _useTicket ? std::min(tickets, kMany) : kMany, price = 0;
  const int one = arena.getBuyChallengeCost(bought);
  for (int i = 0; i < several; ++i) price += arena.getBuyChallengeCost(bought + i);
  // Zero makes offer() hide the second button. With exactly one ticket it would only repeat the
  // first button.
  if (data.battle || data.type == ArenaSystemType::kCrossArena || several == 1) several = 0;

  setText("words", text(_useTicket    ? (data.battle ? "Arena_UI_2" : "Arena_ExchangeTimes")
                        : data.isWipe ? "Arena_UI_8"
                        : data.battle ? "Arena_UI_1"
                                      : "Arena_BuyTimes",
                        Value::map({{"count", one}, {"num", tickets}})));
  // The tap handler copies times and diamonds, because it runs long after the locals captured by
  // reference here are gone.
  const auto offer = [&](const std::string& button, int times, int diamonds) {
    child(button).setVisible(times > 0);
    setText(button + ".times", text("Arena_Times", Value::map({{"num", times}})));
    setText(button + ".cost", std::to_string(_useTicket ? times : diamonds));
    view().child<Sprite>(button + ".icon").setPicture(Pictures::icon(_useTicket ? "ticket" : "diamond", 28));
    onTap(button, [this, times, diamonds] { choose(times, diamonds); });
  };
  offer("buttons.okbtn", 1, one);
  offer("buttons.okbtn_5time", several, price);
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR, EVT_ARENA_BUYCHALLANGETIME})
    mapEvent(event, [this](const None&) { QelPopupViewMediator::close(); });
}

// Diamonds are checked only when they are the means of payment. If they don't suffice, the popup
// stays open and the opener gets no answer.
void ArenaBuyTimeTipMediator::choose(int times, int diamonds) {
  if (!_useTicket &&
      !get<BagSystem>().checkCostEnough(std::string(CurrencyIdKind::kDiamond), diamonds, Shortage::Source))
    return;
  close({.times = times, .useTicket = _useTicket});
}

// --- how the player appears

void ArenaChangeImageMediator::enterWithData(const ChooseArenaImage& data) {
  _type = data.type;
  _heads = PlayerLooks(world()).getShowHeadImgList();
  auto& list = view().child<TableView>("list");
  list.onTap("", [this](int row) { onClickHeadIcon(row); });
  const std::string frame = world().get<Player>().getHeadFrame();
  list.show(_heads.size(), [this, frame](Node& cell, int row) {
    // Table rows count from 1 and _heads from 0, so row 1 shows _heads[0].
    const LookChoice& head = _heads[static_cast<std::size_t>(row - 1)];
    const bool worn = head.id == arenaOf(client(), _type).getHeadImg();
    get<IconFactory>().showPlayer(cell.child("head"), head.id, frame).setGray(!head.unlocked);
    cell.child("glow").setVisible(worn);
    cell.child("mark").setVisible(worn);
  });
  onTap("declare.btn_words", &ArenaChangeImageMediator::onClickWords);
  mapEvent(EVT_ARENA_CHANGEDECLARE, [this](const None&) { showWords(); });
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    mapEvent(event, [this](const None&) { close(); });
  showWords();
}

void ArenaChangeImageMediator::showWords() {
  const AnyArena& arena = arenaOf(client(), _type);
  // The player's own words are shown as they are, while usualWords() gives a key that text() must
  // look up.
  const std::string own = arena.getDeclareText();
  setText("declare.words", own.empty() ? text(arena.usualWords()) : own);
}

void ArenaChangeImageMediator::onClickWords() {
  AnyArena& arena = arenaOf(client(), _type);
  // The label isn't updated here: showWords() runs again on EVT_ARENA_CHANGEDECLARE.
  popup(kArenaManifestoTipView, {.content = arena.getDeclareText()}, [&arena](const DeclarationEdited& words) {
    if (words.changed) arena.requestChangeDeclare(words.content, {});
  });
}

void ArenaChangeImageMediator::onClickHeadIcon(int row) {
  const LookChoice& head = _heads[static_cast<std::size_t>(row - 1)];
  AnyArena& arena = arenaOf(client(), _type);
  // The worn portrait is ruled out first, then a locked one, which brings its own explanation.
  // Both refusals leave the popup open for another choice.
  if (head.id == arena.getHeadImg()) return showTip(text("Arean_New_Player_Change_Fail"));
  if (!head.unlocked) return showTip(head.missing);
  showTip(text("Arean_New_Player_Change_Success"));
  arena.requestChangePlayerImage(head.id);
  close();
}

void ArenaManifestoTipMediator::enterWithData(const EditDeclaration& data) {
  // A maxCount of 0 means that the opener sets no limit, so the configured one applies. The same
  // number goes to the box, the tip and the hint, which must agree.
  const auto most =
      data.maxCount ? data.maxCount : static_cast<int>(world().config().constant("Arena_Slogan_MaxWords").integer());
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(data.content);
  keep(words.events().connect([this, most](EditBox::Event event) {
    if (event == EditBox::Event::Exceeded) showTip(text("Tips_WordNumber_Limit", Value::map({{"number", most}})));
    if (event == EditBox::Event::Forbidden) showTip(text("Common_Tip1"));
  }));
  setText("hint", text("Arean_Text53", Value::map({{"count", most}})));
  // The old text is copied, since data is only a reference and the tap comes after this method has
  // returned. It serves both to undo forbidden input and to tell whether anything was changed.
  onTap("okbtn", [this, &words, before = data.content] {
    const std::string typed = words.text();
    if (StringChecker(world()).isAllofCharForbidden(typed)) {
      words.setText(before);
      return showTip(text("Input_Tip5"));
    }
    close({.changed = typed != before, .content = typed});
  });
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    mapEvent(event, [this](const None&) { QelPopupViewMediator::close(); });
}

// --- camps

void CampChooseMediator::enterWithData() {
  setText("joined", "");
  // The two requests don't wait for each other. Their answers may come in either order, as each
  // fills its own part of the view.
  get<CampSystem>().requestQueryCampInfo(
      bind([this](std::vector<CampSystem::Camp> camps, const std::string& best) { showCamps(camps, best); }));
  get<CampSystem>().requestQueryBroadCast(bind([this](const std::string& news) { setText("joined", news); }));
}

void CampChooseMediator::showCamps(const std::vector<CampSystem::Camp>& camps, const std::string& recommended) {
  child("camps").removeChildren();
  for (const CampSystem::Camp& camp : camps) {
    const Value& row = world().config().getRecordById("Group", camp.id);
    // The "camp" node serves as a template: each camp gets a clone, which is made visible and
    // named after the camp's id.
    Node& node = child("camps").add(child("camp").clone());
    node.setVisible(true).setName(camp.id);
    // The first six characters of the id are cut off, so an id of eight characters leaves its last
    // two for the picture's name. substr() throws if the id is shorter than six.
    node.child<Sprite>("card.crest").setPicture(Pictures::icon("camp" + camp.id.substr(6), 84));
    node.child<Label>("card.name").setText(text(row["Name"].view()));
    node.child<Label>("card.count").setText(text("Camp_Count", Value::map({{"num", camp.count}})));
    auto figure = std::make_unique<Figure>(row["Hero"].text(), 0.6f);
    figure->setPosition(60, 0);
    figure->play("stand");
    node.child("card.host").add(std::move(figure));
    node.child("best").setVisible(camp.id == recommended);
    // The id is copied because the list of camps belongs to the caller and needn't exist any more
    // when the card is tapped.
    onTap(node, [this, id = camp.id] { choose(id); });
  }
}

void CampChooseMediator::choose(const std::string& camp) {
  const std::string name = text(world().config().getRecordById("Group", camp)["Name"].view());
  popup(kAlertView,
        {.title = name,
         .content = text("Camp_Sure", Value::map({{"camp", name}})),
         .okText = text("Camp_Join"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, camp, name](const AlertAnswer& answer) {
          // Any other answer leaves the choice of camps open. After OK, the popup closes only in
          // the callback of the request, so it stays until then.
          if (answer.response != AlertResponse::kOK) return;
          get<CampSystem>().requestEnterCamp(camp, bind([this, name] {
                                               showTip(text("Camp_Welcome", Value::map({{"camp", name}})));
                                               close();
                                             }));
        });
}

}  // namespace qel
