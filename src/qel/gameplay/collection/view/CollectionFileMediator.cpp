/*
 * Shows either the cards of all files or one file with its heroes. Which of the two is not decided
 * here: a tap hands an index to the host's showFile(), which stores it and calls refreshView() and
 * playAppearAnim() back, and refreshView() reads it through fileIndex(). The host must therefore
 * be a CollectionMainMediator, as the casts are unchecked. Cards of the list are built once, while
 * the hero rows are rebuilt on each refresh.
 */
#include "qel/gameplay/collection/view/CollectionFileMediator.h"

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/collection/view/CollectionMainMediator.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/utils/Movements.h"

namespace qel {

void CollectionFileMediator::setupView() {
  const auto& files = get<CollectionSystem>().getCollection().getFileList();
  for (std::size_t i = 0; i < files.size(); ++i) {
    Node& card = child("all").add(child("file").clone());
    card.setVisible(true).setName(files[i]->id);
    card.child<Sprite>("icon").setPicture(Pictures::icon(files[i]->config["Icon"].view(), 62));
    card.child<Label>("title").setText(text(files[i]->getName()));
    // The host counts files from 1 because 0 stands for the list, so the file at position 0 is
    // opened with 1.
    onTap(card, [this, i] { static_cast<CollectionMainMediator*>(host())->showFile(static_cast<int>(i) + 1); });
  }
  onTap("one.btn_all", [this] { static_cast<CollectionMainMediator*>(host())->showFile(0); });
  refreshView();
}

void CollectionFileMediator::playAppearAnim() {
  qel::adjustLayout(view());
  // Picks the part to animate by what is visible now, so refreshView() has to run first after a
  // change of file.
  const bool all = child("all").visible();
  Movements::riseInTurn(all ? child("all") : view().child<ScrollView>("one.list").content());
}

// Switches the visible parts before filling them. The index is turned back into a position by
// subtracting 1, and it must lie within the file list.
void CollectionFileMediator::refreshView() {
  const int index = static_cast<CollectionMainMediator*>(host())->fileIndex();
  child("all").setVisible(index == 0);
  child("hint").setVisible(index == 0);
  child("one").setVisible(index > 0);
  if (index == 0) return showAll();
  showOne(*get<CollectionSystem>().getCollection().getFileList()[static_cast<std::size_t>(index - 1)]);
}

void CollectionFileMediator::showAll() {
  for (const auto& file : get<CollectionSystem>().getCollection().getFileList()) {
    Node& card = child("all").child(file->id);
    card.child<Label>("level").setText(text("Collect_FileLevel", Value::map({{"level", file->level}})));
    const std::int64_t need = file->getUpExp();
    // A need of 0 marks a file that has no further level; it gets a full bar, and the division by
    // zero is avoided. Otherwise 20 of 80 experience gives 2000 / 80 = 25 percent.
    card.child<Bar>("progress").setPercent(need ? static_cast<float>(file->curExp * 100 / need) : 100.0f);
    card.child("news").setVisible(get<CollectionSystem>().checkFileSubRedpoint(*file));
  }
}

// Collects the attributes that the file's skill gives at the level passed in, one line for each,
// with a line break before all but the first. The level is a parameter rather than file.level so
// that showOne() can ask for the next level as well.
std::string CollectionFileMediator::effectText(const CollectionFile& file, int level) const {
  std::string line;
  for (const std::string& id :
       world().get<PrototypeFactory>().getSkillPrototype(file.getAttrId()).getAttrEffectIds(0)) {
    const auto effect = AttrEffectFormula::getAttrMapByEffectId(world().config(), id, level);
    for (const auto& attr : effect->attrList) {
      const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), attr.attrType, attr.attrNum);
      line += (line.empty() ? "" : "\n") + shown.name + " +" + shown.number;
    }
  }
  return line;
}

void CollectionFileMediator::showOne(const CollectionFile& file) {
  view().child<Sprite>("one.head.icon").setPicture(Pictures::icon(file.config["Icon"].view(), 76));
  setText("one.head.words.name", text(file.getName()));
  setText("one.head.words.level", text("Collect_FileLevel", Value::map({{"level", file.level}})));
  const std::int64_t need = file.getUpExp();
  view().child<Bar>("one.head.words.progress").setPercent(need ? static_cast<float>(file.curExp * 100 / need) : 100.0f);
  setText("one.head.words.exp", need ? text("Collect_FileExp", Value::map({{"exp", file.curExp}, {"need", need}}))
                                     : text("Collect_FileFull"));
  setText("one.gives.now", effectText(file, file.level));
  // The level above is asked for just while there is one; at the last level the text says that the
  // file is full.
  setText("one.gives.next", need ? effectText(file, file.level + 1) : text("Collect_FileFull"));

  const auto& book = get<CollectionSystem>();
  Node& list = view().child<ScrollView>("one.list").content();
  // The rows are built anew below, so the old ones must go first or each refresh would add the
  // heroes a second time.
  list.removeChildren();
  for (const std::string& id : file.heroes) {
    const HeroCollectionState& hero = *book.getCollection().getHeroState(id);
    // Sorts the hero into one of three cases. An owned hero shows the experience it adds and no
    // price; one that can be composed shows the price and an invitation in "adds"; a missing one
    // is gray and shows "missing" together with the price.
    const bool owned = world().get<HeroList>().hasHero(id), missing = !owned && !book.isHeroCanCompose(id);
    Node& row = list.add(child("member").clone());
    row.setVisible(true).setName(id);
    Node& head = row.child("head");
    head.add(makePortrait(id, 56)).setPosition(head.size().width / 2, head.size().height / 2);
    head.setGray(missing);
    row.child<Label>("title").setText(text(id + "_Name"));
    // The month's name comes from a text key made of its number: day 14 and month 3 give "14 "
    // followed by the text of "Collect_Month_3".
    const std::string date = hero.getConfig()["BirthdayDay"].text() + " " +
                             text("Collect_Month_" + hero.getConfig()["BirthdayMonth"].text());
    row.child<Label>("birthday")
        .setText(hero.isBirthday() ? text("Collect_BirthdayNow")
                                   : text("Collect_Birthday", Value::map({{"date", date}})));
    row.child<Label>("adds").setText(
        owned ? text("Collect_FileAdds", Value::map({{"exp", book.getCollection().getFileExp(id)}}))
              : text("Collect_StickIn"));
    row.child("adds").setVisible(!missing);
    row.child("missing").setVisible(missing);
    row.child("price").setVisible(!owned);
    if (!owned) {
      const Amount cost = HeroGrowth(world()).composeCost(id);
      CostWidget::show(client(), row.child("price"), {.id = cost.id, .amount = cost.amount, .showHeld = true});
    }
    // The button is hidden when there is no gift to get, though its handler is bound in either
    // case. Its state is settled again when the rows are next rebuilt.
    row.child("btn_gift").setVisible(hero.canGetBirthdayGift());
    onTap(row.child("btn_gift"), [this, id] { get<CollectionSystem>().requestBirthdayGift(id); });
    onTap(row, [this, id] { onClickHero(id); });
  }
}

}  // namespace qel
