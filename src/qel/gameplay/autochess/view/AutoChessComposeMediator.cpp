/*
 * Lists the owned cards and lets the player compose three of them into a better one. Tabs and
 * filter lead to refreshEntries(), which rebuilds `_entries`, picks a row and clears `_materials`;
 * showSelected() then draws the panel for that card. Slot popups fill `_materials`, and the
 * compose button sends them off. The success event plays an animation and afterwards refreshes the
 * list with the new card selected. `_isComposing` blocks selecting, slots and further requests in
 * between.
 */
#include "qel/gameplay/autochess/view/AutoChessComposeMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TableView.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/autochess/view/ChessPieces.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {
namespace {

// The order follows ComposeMaterialType, whose values start at 1: kSameId is 2 and uses entry 1.
constexpr const char* kSlots[] = {"main.press.materials.slot1", "main.press.materials.slot2",
                                  "main.press.materials.slot3"};
constexpr std::size_t kAttributes = 3;

/// The first attribute of each of the card's effects, as screens show it.
std::vector<HeroAttrTypeConfig::Shown> attributesOf(World& world, const AutoChess& cards, const ChessCard& card) {
  std::vector<HeroAttrTypeConfig::Shown> lines;
  for (const Value& effect : cards.getConfig(card.id)["ChessData"].items()) {
    const auto found = AttrEffectFormula::getAttrMapByEffectId(world.config(), effect.view(), card.quality);
    // Effects without attributes give no line and don't use up one of the three. Once three lines
    // are full, the remaining effects are passed over.
    if (lines.size() == kAttributes || !found || found->attrList.empty()) continue;
    const auto& first = found->attrList.front();
    lines.push_back(HeroAttrTypeConfig::changeAttrForShow(world.strings(), first.attrType, first.attrNum));
  }
  return lines;
}

}  // namespace

void AutoChessComposeMediator::enterWithData() {
  // The grid must be known before the tabs are bound, because their callback reaches
  // refreshEntries(), which uses it.
  _grid = &view().child<TableView>("main.list.grid");
  _grid->onTap("", [this](int row) { select(row); });
  std::vector<TabItem> tabs;
  for (const ChessCategory category : kChessCategories)
    tabs.push_back({.tabText = text("AutoChessFilterUI_" + std::to_string(static_cast<int>(category)))});
  // The tab's number is cast straight to a category, so the tabs must stay in the order of the
  // enum's values: tab 3 is kType.
  bindWidget<TabBtnWidget>("main.tabs", {.btnDatas = std::move(tabs), .onClickTab = [this](int tab) {
                                           _sort = static_cast<ChessCategory>(tab);
                                           refreshEntries();
                                         }});
  onTap("main.btn_filter", &AutoChessComposeMediator::onClickFilter);
  // The first slot gets no handler, since it holds the selected card itself.
  onTap(kSlots[1], [this] { onClickSlot(ComposeMaterialType::kSameId); });
  onTap(kSlots[2], [this] { onClickSlot(ComposeMaterialType::kSameStar); });
  onTap("main.press.materials.btn_compose", &AutoChessComposeMediator::onClickCompose);
  mapEvent(EVT_AUTO_COMPOSE_CARD_SUC, &AutoChessComposeMediator::onComposed);
  slideIn();
}

// Drops the filter but keeps the sorting, and the first card becomes the selected one.
void AutoChessComposeMediator::refreshView() {
  _filter = {};
  refreshEntries();
  slideIn();
}

// `_selected` is a grid row that counts from 1, and 0 means none: row 3 is `_entries[2]`. The
// pointer is good until refreshEntries() replaces the list.
const ChessEntry* AutoChessComposeMediator::selected() const {
  return _selected > 0 ? &_entries[static_cast<std::size_t>(_selected - 1)] : nullptr;
}

void AutoChessComposeMediator::refreshEntries(const ChessCard* wanted) {
  _entries = getChessEntries(_cards, _sort, _filter);
  // Normally the first row is selected. With a wanted card the selection starts at none and is set
  // when the card turns up: found at index 4, it becomes row 5. If the filter hides it, nothing
  // stays selected.
  _selected = wanted || _entries.empty() ? 0 : 1;
  for (std::size_t i = 0; wanted && i < _entries.size(); ++i)
    if (_entries[i].card == *wanted) _selected = static_cast<int>(i) + 1;
  // Must come before showSelected(), which puts the selected card back in as the first material.
  _materials.clear();
  showSelected();
  // The card that was just composed stays visible, even if the filter hides it in the list.
  if (wanted && !selected()) child("main.press.compose").setVisible(true);
  _grid->show(_entries.size(), [this](Node& cell, int row) {
    const ChessEntry& entry = _entries[static_cast<std::size_t>(row - 1)];
    showChessCard(cell.child("card"), _cards, entry.card);
    cell.child<Label>("card.count").setText(entry.count > 1 ? "×" + std::to_string(entry.count) : "");
    cell.child("chosen").setVisible(row == _selected);
  });
  // The filter button stands out while a filter is on, because some cards are missing in the list then.
  view()
      .child<Button>("main.btn_filter")
      .setStyle(_filter == ChessCondition() ? Button::Style::Quiet : Button::Style::Plain);
  // This note is for a filter that matches nothing. A player without any cards sees "main.none"
  // instead.
  child("main.list.empty").setVisible(_entries.empty() && !_cards.empty());
  if (_selected > 1) _grid->showRow(_selected);
}

void AutoChessComposeMediator::select(int row) {
  // A tap on the selected row would throw away its chosen materials, and a tap during the
  // animation would change the card under it.
  if (row == _selected || _isComposing) return;
  _selected = row;
  _grid->reload();
  // The materials were chosen for the previous card and may not fit the new one.
  _materials.clear();
  showSelected();
}

/// Without a selected card, for example while a filter hides them all, there is nothing to compose.
void AutoChessComposeMediator::showSelected() {
  child("main.none").setVisible(_cards.empty());
  child("main.press").setVisible(!_cards.empty());
  const ChessEntry* entry = selected();
  // A card of quality 5 can't be improved, so it gets the panel "top" in place of the compose and
  // material panels.
  const bool best = entry && entry->card.quality >= AutoChess::kBestQuality;
  child("main.press.top").setVisible(best);
  child("main.press.compose").setVisible(entry && !best);
  child("main.press.materials").setVisible(entry && !best);
  setText("main.press.name", entry ? _cards.getName(entry->card.id) : "");
  // The panels are already hidden or shown at this point, so leaving early keeps nothing of the
  // previous card in view.
  if (!entry) return;
  if (best) return showBestCard(entry->card);
  showCompose(entry->card);
  showMaterials(entry->card);
}

void AutoChessComposeMediator::showBestCard(const ChessCard& card) {
  showChessCard(child("main.press.top.card"), _cards, card);
  Node& lines = child("main.press.top.attrs");
  lines.removeChildren();
  for (const auto& attribute : attributesOf(world(), _cards, card)) {
    Node& line = lines.add(child("topAttr").clone());
    line.child<Label>("name").setText(attribute.name);
    line.child<Label>("num").setText(attribute.number);
  }
  setText("main.press.top.school", _cards.getSectName(card.id));
  setText("main.press.top.effect", _cards.getTrick(card.id, card.quality));
}

// showSelected() sends cards of the best quality elsewhere, so the better quality is at most 5
// here.
void AutoChessComposeMediator::showCompose(const ChessCard& card) {
  const ChessCard better{card.id, card.quality + 1};
  showChessCard(child("main.press.compose.now"), _cards, card);
  showChessCard(child("main.press.compose.better"), _cards, better);
  Node& lines = child("main.press.compose.attrs");
  lines.removeChildren();
  const auto now = attributesOf(world(), _cards, card), then = attributesOf(world(), _cards, better);
  // Old and new numbers are paired by index, which relies on the card's effects giving the same
  // attributes in the same order at both qualities.
  for (std::size_t i = 0; i < now.size(); ++i) {
    Node& line = lines.add(child("attr").clone());
    line.child<Label>("name").setText(now[i].name);
    line.child<Label>("old").setText(now[i].number);
    line.child<Label>("new").setText(then[i].number);
  }
  const std::string trick = _cards.getTrick(card.id, card.quality), next = _cards.getTrick(card.id, better.quality);
  // The arrow and the second text appear just when the trick changes with the quality; otherwise
  // the text stands once.
  setText("main.press.compose.effect", text("AutoChessUI65") + ": " + trick + (next == trick ? "" : " \u2192 " + next));
}

// Runs for a new selection and again after each chosen material. The selected card is one of the
// three materials, so its slot is full from the start.
void AutoChessComposeMediator::showMaterials(const ChessCard& card) {
  _materials[ComposeMaterialType::kSelectId] = card;
  showChessCard(child(kSlots[0]), _cards, card, "1/1");
  showSlot(ComposeMaterialType::kSameId, card);
  showSlot(ComposeMaterialType::kSameStar, card);
  // The map has one key per slot, so three entries mean that all slots are filled, and choosing
  // again for a slot doesn't raise the number.
  const bool ready = _materials.size() == std::size(kSlots);
  view().child<Button>("main.press.materials.btn_compose").setGray(!ready);
}

void AutoChessComposeMediator::showSlot(ComposeMaterialType type, const ChessCard& card) {
  Node& slot = child(kSlots[static_cast<int>(type) - 1]);
  const auto chosen = _materials.find(type);
  const bool filled = chosen != _materials.end();
  slot.child("plus").setVisible(!filled);
  // An empty slot shows a dimmed sample of the selected card at the quality that the material must
  // have.
  slot.child("card").setOpacity(filled ? 255 : 130);
  showChessCard(slot.child("card"), _cards,
                filled ? chosen->second : ChessCard{card.id, _cards.getMaterialQuality(type, card)},
                filled ? "1/1" : "0/1");
  // The other slot asks for the same card, so its sample may show the face even while it is empty.
  if (type != ComposeMaterialType::kSameStar) return;
  // Any hero with as many stars fits here, so the empty slot shows no face.
  for (const char* part : {"card.face", "card.marks", "card.power"}) slot.child(part).setVisible(filled);
  slot.child("hint").setVisible(!filled);
  slot.child<Label>("hint").setText(text("AutoChessUI63", Value::map({{"num", _cards.getConfig(card.id)["Star"]}})));
}

void AutoChessComposeMediator::onClickFilter() {
  popup(kAutoChessComposeCheckView, {}, [this](const ChessChecked& checked) {
    // An answer without a condition leaves the filter as it was. An empty condition is an answer
    // too and turns the filter off.
    if (!checked.checkCondition) return;
    _filter = *checked.checkCondition;
    refreshEntries();
  });
}

void AutoChessComposeMediator::onClickSlot(ComposeMaterialType type) {
  if (!selected() || _isComposing) return;
  popup(kAutoChessComposePopupView, {selected()->card, type, _materials}, [this, type](const ChessCard& material) {
    // The answer comes later than the tap, so the selection is tested again before it is used. An
    // empty id means that no material was chosen.
    if (material.id.empty() || !selected()) return;
    _materials[type] = material;
    showMaterials(selected()->card);
  });
}

void AutoChessComposeMediator::onClickCompose() {
  // Without a selected card `_materials` is empty, so that case ends here with the tip as well.
  if (_materials.size() < std::size(kSlots)) return showTip(text("AutoChessTips_8"));
  if (selected() && !_isComposing) get<AutoChessSystem>().requestComposeCard(selected()->card, _materials);
}

/// Shows how three cards become one, then selects the new card.
void AutoChessComposeMediator::onComposed(const ChessCard& card) {
  constexpr float kDown = 0.6f, kPressed = 0.5f;
  // Set before the animation starts and cleared in its callback, so a second tap on the button
  // can't send another request meanwhile.
  _isComposing = true;
  // Both halves of the wheel's turn take 0.3 seconds and end together with the plate's fall of
  // 0.6. The plate then rests for 0.5 and rises for 0.4, back to its old place.
  child("main.press.wheel").run(sequence({scaleTo(kDown / 2, Vec2{0.2f, 1}), scaleTo(kDown / 2, Vec2{1, 1})}));
  child("main.press.plate")
      .run(sequence({moveBy(kDown, {0, -70}).eased(Ease::inCubic), delay(kPressed), moveBy(0.4f, {0, 70})}));
  Clip& light = child("main.press.compose.flash").make<Clip>("compose_quanhunmanxing");
  // The card is captured by value, because the callback runs after this method has returned. The
  // flag is cleared and the list rebuilt at frame 38, so the old cards stay in view until then.
  light.atFrame(38.0f, bind([this, card, &light] {
                  light.remove();
                  _isComposing = false;
                  refreshEntries(&card);
                }));
  light.playOnce();
}

// Each pair of moves adds up to zero: the first shifts the node at once, the second brings it
// back, so it ends where the layout put it. The fades are separate actions and run alongside the
// moves.
void AutoChessComposeMediator::slideIn() {
  _grid->raiseRows();
  Node& tabs = child("main.tabs");
  tabs.setOpacity(0);
  tabs.run(fadeIn(0.1f));
  tabs.run(sequence({moveBy(0, {0, 60}), moveBy(0.15f, {0, -60})}));
  Node& press = child("main.press");
  press.setOpacity(0);
  press.run(fadeIn(0.45f));
  press.run(sequence({moveBy(0, {0, 5}), moveBy(0.3f, {0, -5})}));
}

}  // namespace qel
