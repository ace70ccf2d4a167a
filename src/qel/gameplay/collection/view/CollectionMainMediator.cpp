/*
 * Runs the book: it picks the parts the player may see, makes a tab for each, and shows the page
 * of the chosen tab in "book.page". Tab numbers start at 1 and index _shownParts, not the full
 * table, so a hidden part shifts the numbers of those after it. The file page keeps its choice
 * here in _file, because the page reads it back through fileIndex(). A synchronization of the
 * player updates counters, red points and the shown page together.
 */
#include "qel/gameplay/collection/view/CollectionMainMediator.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/RedPoint.h"
#include "engine/widgets/Tab.h"
#include "qel/base/Events.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/collection/view/CollectionPage.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/utils/Audio.h"

namespace qel {

// Describes one page and its tab. A null news function means that the tab gets no red point and
// that firstTab() never prefers it.
struct CollectionMainMediator::Part {
  CollectionTab kind;
  // The row of "UnlockSystem" that unlocks the page.
  const char* function;
  const char* title;
  const char* icon;
  const InnerView<>& page;
  const char* statistic;
  bool (*news)(const CollectionSystem&);
};

// The order of this table is the order of the tabs and also the order in which firstTab()
// searches. _shownParts holds pointers into it, which stay valid because the table is static and
// constant.
const std::vector<CollectionMainMediator::Part>& CollectionMainMediator::parts() {
  static const std::vector<Part> kParts = {
      {CollectionTab::kPicture, "Collect_Photograph", "Collection_Title07", "scrapbook", kCollectionPictureView,
       "collection_picture_click", [](const CollectionSystem& book) { return book.hasPictureNews(); }},
      {CollectionTab::kCharacter, "Collect_Collection", "Collection_Title02", "friends", kCollectionCharacterView,
       "collection_character_click", [](const CollectionSystem& book) { return book.isHasTeamReward(); }},
      {CollectionTab::kFiles, "Collect_File", "Unlock_Collect_File", "letter", kCollectionFileView,
       "collection_file_click", [](const CollectionSystem& book) { return book.checkFilesRedpoint(); }},
      {CollectionTab::kMemory, "Collect_Memory", "Collection_Title04", "star", kCollectionMemoryView,
       "collection_memory_click", nullptr}};
  return kParts;
}

void CollectionMainMediator::enterWithData(const ShowCollection& data) {
  get<DevelopSystem>().savePlayerCombat();
  showTopInfo(*this, text("Unlock_Collect_System"));
  const SystemKeeper keeper(world());
  const auto& book = get<CollectionSystem>();
  // A running guide overrides all else and asks for the pictures; next comes the tab named by the
  // caller, and without one firstTab() decides.
  const auto wanted = isHeldByGuide(client()) ? CollectionTab::kPicture
                      : data.tabType > 0      ? static_cast<CollectionTab>(data.tabType)
                                              : firstTab();
  std::vector<TabItem> tabs;
  // Stays 1 if the wanted part can't be shown. With the teams hidden, for example, the files are
  // tab 2 although they are third in the table.
  int selected = 1;
  for (const Part& part : parts()) {
    if (!keeper.canShow(part.function)) continue;
    _shownParts.push_back(&part);
    if (part.kind == wanted) selected = static_cast<int>(_shownParts.size());
    TabItem item{.tabText = text(part.title), .picture = part.icon, .lock = keeper.isUnlock(part.function).tip};
    if (part.news) item.redPointFunc = [&book, news = part.news] { return news(book); };
    tabs.push_back(std::move(item));
  }
  // Explains the lock when the caller asked for a tab that turns out to be closed. This has to
  // come before the tabs are bound, since binding moves the list away.
  if (data.tabType > 0 && !tabs[static_cast<std::size_t>(selected - 1)].lock.empty())
    showTip(tabs[static_cast<std::size_t>(selected - 1)].lock);
  _tabs = &bindWidget<TabBtnWidget>("book.tabs", {.btnDatas = std::move(tabs),
                                                  .onClickTab = [this](int tab) { showTab(tab); },
                                                  .selected = selected,
                                                  .ignoreRedSelectState = true});
  // Locked parts that may be shown keep their tab but are marked as closed. This works on the
  // finished tabs, so it follows the binding.
  for (int tab = 1; tab <= static_cast<int>(_shownParts.size()); ++tab)
    if (const auto unlock = keeper.isUnlock(_shownParts[static_cast<std::size_t>(tab - 1)]->function); !unlock) {
      _tabs->getTab(tab).child("closed").setVisible(true);
      _tabs->getTab(tab).child<Label>("closed.tag.words").setText(unlock.brief);
    }
  // The pictures are first in the table, so if they are shown at all they are tab 1.
  if (!_shownParts.empty() && _shownParts.front()->kind == CollectionTab::kPicture) {
    // A green point, not a red one: a food can be made, but nothing is lost by waiting.
    auto& greenPoint = _tabs->getTab(1).make<RedPoint>(RedPoint::Kind::Green);
    greenPoint.setPosition({16, 72});
    badge(greenPoint, [this, &greenPoint] { greenPoint.setVisible(get<CollectionSystem>().isHasPhaseCanUnlock()); });
  }
  onTap("cat", &CollectionMainMediator::onClickCat);
  onTap("counters", [this] { showTip(text("Collection_Counters")); });
  child("bubble").setVisible(false);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &CollectionMainMediator::refresh);
  showCounters();
  refreshRedPoints();
}

// The first unlocked part with news wins, even over an earlier one without: if pictures and files
// are open and just the files have news, the files are chosen. Otherwise it is the first unlocked
// part, and the pictures if nothing is unlocked. The zero value of CollectionTab means that none
// has been found yet.
CollectionTab CollectionMainMediator::firstTab() const {
  const SystemKeeper keeper(world());
  CollectionTab first{};
  for (const Part& part : parts()) {
    if (!keeper.isUnlock(part.function)) continue;
    if (part.news && part.news(get<CollectionSystem>())) return part.kind;
    if (first == CollectionTab{}) first = part.kind;
  }
  return first == CollectionTab{} ? CollectionTab::kPicture : first;
}

void CollectionMainMediator::showTab(int tab) {
  const Part& part = *_shownParts[static_cast<std::size_t>(tab - 1)];
  get<StatisticSystem>().send(part.statistic, "clickpoint");
  child("bubble").setVisible(false);
  if (part.kind == CollectionTab::kFiles) {
    get<Audio>().play("Se_Click_Open_3");
    // Opens the first file with a red point, or else the list of all files.
    const auto& files = get<CollectionSystem>().getCollection().getFileList();
    const auto news = std::ranges::find_if(
        files, [this](const auto& file) { return get<CollectionSystem>().checkFileSubRedpoint(*file); });
    // Set before the page is shown, because the file page asks for it when it fills itself.
    _file = news == files.end() ? 0 : static_cast<int>(news - files.begin()) + 1;
  }
  auto& shown = dynamic_cast<CollectionPage&>(showPage("book.page", part.page));
  shown.setTableViewOffset();
  // Stores the new tab and compares it with the old one, so tapping the open tab again doesn't
  // replay the entrance. The first tab does play it, as _tab starts at 0.
  if (std::exchange(_tab, tab) != tab) shown.playAppearAnim();
}

void CollectionMainMediator::showFile(int index) {
  _file = index;
  get<Audio>().play("Se_Click_Open_3");
  if (BaseViewMediator* shown = page("book.page")) {
    // The refresh must come first: it switches between list and single file, and the animation
    // follows whichever is visible.
    shown->refreshView();
    dynamic_cast<CollectionPage&>(*shown).playAppearAnim();
  }
}

void CollectionMainMediator::refresh() {
  showCounters();
  // _tabs is null until enterWithData() has bound it, and a page may not be open either, so both
  // are checked.
  if (_tabs) _tabs->refreshRedPoints();
  if (BaseViewMediator* shown = page("book.page")) shown->refreshView();
}

void CollectionMainMediator::showCounters() {
  const auto& book = get<CollectionSystem>();
  const Value& from = world().config().constant("CollectUIFactor");
  const double energy = book.getCollection().getTotalEnergyEffect(), secrets = book.getSecretCollectProgress();
  setText("counters.heroes", book.getCollectHeroProgress());
  // The progress is a share of 1, so 0.45 becomes 450 and then 45%.
  setText("counters.secret.number", numberText(floorFixed(secrets * 1000) / 10) + "%");
  // Battles show 1000 energy as one unit.
  constexpr double kEnergyUnit = 1000;
  // An energy of 2500 is shown as +2.5.
  setText("counters.energy.number", "+" + numberText(energy / kEnergyUnit));
  // A counter appears once its raw value is above the configured limit; a value equal to the limit
  // still hides it.
  child("counters.secret").setVisible(secrets > from["collection"].number());
  child("counters.energy").setVisible(energy > from["energy"].number());
}

void CollectionMainMediator::onClickCat() {
  get<Audio>().play("Se_Click_Cat");
  const Value& lines = world().config().constant("Collect_Cat_Bubble");
  // The drawn number is used as counting from 1, hence the subtraction when the line is fetched.
  const int line = world().random().random(static_cast<int>(lines.size()));
  setText("bubble.text", text(lines.at(static_cast<std::size_t>(line - 1)).view()));
  Node& bubble = child("bubble");
  // Stops the sequence of an earlier tap, which would otherwise go on and hide the new bubble too
  // soon. The new one starts from opacity 0 and lasts 0.3 + 3 + 0.3 = 3.6 seconds.
  bubble.stopActions();
  bubble.setVisible(true).setOpacity(0);
  bubble.run(sequence({fadeIn(0.3f), delay(3), fadeOut(0.3f), hide()}));
}

}  // namespace qel
