/*
 * Fills the guide book screen from one snapshot of the unlocked pages, taken on entering. _entries
 * and _cells run in parallel, so one index stands for a page and for its cell in the list. Each
 * change of page goes through select(), which notes the page as read, repaints the old and the new
 * cell and then shows the page. All cells must exist before the first selection, because it
 * repaints them by index.
 */
#include "qel/gameplay/guide/view/GuideBookMediator.h"

#include <algorithm>
#include <array>
#include <cstdio>

#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/SkillCardWidget.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/gameplay/guide/GuideBookSystem.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

namespace {

// How many cells of the list slide in one after another. The others are below the edge of the list.
constexpr std::size_t kMostSliding = 10;

/// Where the heroes stand on a page: two of the player's side on the left, then two rivals.
constexpr std::array<Vec2, 4> kHeroPositions{{{182, 306}, {294, 298}, {522, 298}, {626, 306}}};
constexpr std::size_t kOwnHeroes = 2;

/// The page that shows combo recipes in place of heroes.
constexpr std::string_view kRecipePage = "GuideBookC4S2";
/// The numbers of the combo recipes in the order of the page: each recipe beside the longer one with the same, but
/// stronger effect.
constexpr std::array kRecipeOrder{7, 8, 13, 14, 15, 16, 12, 11, 2, 1, 3, 5, 4, 6, 9, 10};

}  // namespace

void GuideBookMediator::enterWithData(const OpenGuideBook& data) {
  onTap("backBtn", [this] { onBack(); });
  _entries = get<GuideBookSystem>().getGuideBook().entries();
  child("book").setVisible(!_entries.empty());
  for (std::size_t i = 0; i < _entries.size(); ++i) addCell(i);
  // With no unlocked page there is nothing to select, and select() needs a valid index.
  if (_entries.empty()) return;
  const auto wanted = std::ranges::find(_entries, data.entry, &GuideBook::Entry::id);
  // An id that isn't among the unlocked pages leads to the first page.
  select(wanted == _entries.end() ? 0 : static_cast<std::size_t>(wanted - _entries.begin()));
  // Looks up the front figure at each turn, because showHeroes() replaces the figures with every
  // selection. A page without heroes skips the turn.
  every(3.5f, [this] {
    if (!_heroes.empty()) _heroes.front()->play("skill1");
  });
}

void GuideBookMediator::didFinishLaunching() {
  qel::adjustLayout(view());
  if (!_cells.empty()) view().child<ScrollView>("leftnode.listView").reveal(*_cells[_selected]);
  // The last argument staggers the cells: the first gets 0.01, the tenth 0.01 + 9 * 0.07 = 0.64.
  // Only chapters are shifted sideways.
  for (std::size_t i = 0; i < std::min(kMostSliding, _cells.size()); ++i)
    Movements::slideIn(*_cells[i], {_entries[i].section ? 0.0f : -100.0f, 0}, 0.01f + 0.07f * static_cast<float>(i));
}

void GuideBookMediator::addCell(std::size_t index) {
  const GuideBook::Entry& entry = _entries[index];
  Node& cell = view()
                   .child<ScrollView>("leftnode.listView")
                   .content()
                   .add(child(entry.section ? "childrenItem" : "parentItem").clone());
  cell.setVisible(true).setName(entry.id);
  // The cell must land at the same index as its entry, and before refreshCell() looks it up there.
  _cells.push_back(&cell);
  cell.child<Label>("bg.titleLab").setText(text(entry.title));
  if (!entry.section) {
    char number[8];
    // The remainder limits the number to three digits, so it fits the buffer with its terminator.
    // Chapter 4 is shown as 04.
    std::snprintf(number, sizeof number, "%02d", entry.chapter % 1000);
    cell.child<Label>("bg.numLab").setText(number);
  }
  onTap(cell, [this, index] {
    get<Audio>().play("Se_Click_Common_2");
    select(index);
  });
  refreshCell(index);
}

void GuideBookMediator::select(std::size_t index) {
  const std::size_t before = std::exchange(_selected, index);
  get<GuideBookSystem>().setGuideBookRedPointState(_entries[index].id);
  // On entering, the old index is 0, and addCell() has painted that cell as selected. If the book
  // opens at another page, this gives the first cell its normal look and its news mark back.
  refreshCell(before);
  refreshCell(index);
  showPage();
}

void GuideBookMediator::refreshCell(std::size_t index) {
  const bool selected = index == _selected;
  const bool section = _entries[index].section;
  Node& cell = *_cells[index];
  cell.child<Panel>("bg").setLook(selected ? "lit flat" : section ? "night flat" : "plum flat");
  const Surface surface = selected ? Surface::Lit : Surface::Night;
  cell.child<Label>("bg.titleLab").setStyle(Skin::text(section ? "text left" : "heading 22 left", surface));
  if (!section) cell.child<Label>("bg.numLab").setStyle(Skin::text("number gold", surface));
  // The selected page never shows the mark, even while addCell() paints it before it is noted as
  // read.
  cell.child("news").setVisible(!selected && get<GuideBookSystem>().getGuideBookRedPointState(_entries[index].id));
}

void GuideBookMediator::showPage() {
  const GuideBook::Entry& entry = _entries[_selected];
  // The index counts from 0 and the display from 1: index 2 of 12 pages gives "3 / 12".
  setText("heading.itemNumLab",
          std::to_string(_selected + 1) + " / " + std::to_string(_entries.size()) + text("GuideBookConfigueTrans1"));
  setText("book.page.listView2.namelabel", text(entry.title));
  view().child<RichText>("book.page.listView2.desc").setText(text(entry.text));
  const bool recipes = entry.id == kRecipePage;
  for (const char* part : {"book.stage", "book.actors", "book.page"}) child(part).setVisible(!recipes);
  child("book.recipes").setVisible(recipes);
  if (recipes) showRecipes(entry);
  // Also needed on the recipe page, to remove the figures of the page shown before.
  showHeroes();
}

/// Shows the combo recipes: cards with the costs that each recipe needs, and the text about its effect that battles
/// show, too.
void GuideBookMediator::showRecipes(const GuideBook::Entry& entry) {
  setText("book.recipes.name", text(entry.title));
  setText("book.recipes.how", text(entry.text));
  Node& list = child("book.recipes.list");
  // The rows are the same on each visit, so they are built once and then reused.
  if (!list.children().empty()) return;
  for (const int recipe : kRecipeOrder) {
    Node& row = list.add(child("book.recipes.recipe").clone()).setVisible(true);
    // Each number in kRecipeOrder must be the effect of a recipe in comboRecipes(), since the
    // match is used directly. It also forms the text key below.
    for (const int cost : std::ranges::find(comboRecipes(), recipe, &ComboRecipe::effect)->costs)
      row.child("cards").add(child("book.recipes.price").clone()).setVisible(true).as<SkillCardWidget>().setCost(cost);
    row.child<Label>("what").setText(text("Battle_Recipe_" + std::to_string(recipe)));
  }
}

void GuideBookMediator::showHeroes() {
  constexpr float kScale = 0.9f;
  for (Figure* hero : _heroes) hero->remove();
  // The pointers go together with the figures, so that the timer finds none that was removed.
  _heroes.clear();
  const std::vector<std::string>& heroes = _entries[_selected].heroes;
  // Stops at the shorter list: a fifth hero would have no place, and with two heroes the rivals'
  // places stay empty.
  for (std::size_t i = 0; i < std::min(heroes.size(), kHeroPositions.size()); ++i) {
    Figure& figure = child("book.actors").make<Figure>(heroes[i], kScale);
    // A negative width mirrors the figure: indexes 0 and 1 keep their direction, 2 and 3 are
    // turned around.
    figure.setPosition(kHeroPositions[i]).setScale({i < kOwnHeroes ? 1.0f : -1.0f, 1});
    figure.play("stand", true);
    _heroes.push_back(&figure);
  }
}

}  // namespace qel
