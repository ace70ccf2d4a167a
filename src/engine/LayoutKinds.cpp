/*
 * Turns the kind names of layout files into nodes, by way of the table kKinds.
 * findEngineLayoutKind() returns an entry whose `make` reads the kind's own members from the
 * description, builds the node and completes the LayoutRules it is given by reference. The
 * defaults fill what is still unset, so the members common to all kinds have to be in the rules
 * before `make` runs. Where an entry has `inside`, it must get the node and the rules that `make`
 * of the same entry left behind: it picks the node for the children, and may rewrite the rules
 * once more.
 */
#include "engine/LayoutKinds.h"

#include <algorithm>

#include "engine/Backdrop.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Confetti.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/GlowLight.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/PageView.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Rays.h"
#include "engine/widgets/RedPoint.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Shade.h"
#include "engine/widgets/SkillCardWidget.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Tab.h"
#include "engine/widgets/TableView.h"
#include "engine/widgets/UniqueSkillHead.h"

namespace qel {
namespace {

using Alignment = LayoutRules::Alignment;
using Flow = LayoutRules::Flow;
using Made = std::unique_ptr<Node>;

// Fills each side on its own: with a width of 60 in the file and a default of 40 by 40, the node
// becomes 60 by 40. A size of 0 counts as given, since a Length is unset only below 0.
void defaultSize(LayoutRules& rules, float width, float height) {
  if (!rules.width) rules.width = {width, false};
  if (!rules.height) rules.height = {height, false};
}

// `x` goes to the left and right, `y` to the top and bottom. It leaves paddingSet as it is, so a
// later call replaces the padding of an earlier one; makeCard() depends on that.
void defaultPadding(LayoutRules& rules, float x, float y) {
  if (!rules.paddingSet) rules.padding = {x, y, x, y};
}

// The first word that fits decides the padding, so "tag slot" gets that of a slot. A panel without
// a look gets none here and keeps what the rules hold.
Made makePanel(const Value& from, Surface, LayoutRules& rules) {
  // Kept as a string for the whole function, because LayoutWords only views the text and doesn't
  // own it.
  const std::string look = from["look"].text();
  if (LayoutWords(look).has("slot"))
    defaultPadding(rules, 14, 8);
  else if (LayoutWords(look).has("tag"))
    defaultPadding(rules, 16, 6);
  else if (!look.empty())
    defaultPadding(rules, 24, 24);
  return std::make_unique<Panel>(look);
}

// A panel that has a look even when its file names none: it then becomes "night", with the padding
// makePanel() left out for the empty look.
Made makeCard(const Value& from, Surface surface, LayoutRules& rules) {
  Made made = makePanel(from, surface, rules);
  // The cast holds because makePanel() makes nothing but a Panel.
  auto& panel = static_cast<Panel&>(*made);
  if (panel.look().empty()) {
    panel.setLook("night");
    defaultPadding(rules, 24, 24);
  }
  // Must come last, to replace the 24 or other padding set above. A padding from the file still
  // wins.
  if (LayoutWords(panel.look()).has("hung")) defaultPadding(rules, 36, 40);
  return made;
}

// Takes the alignment out of the style text, with "left" before "right" before "center". Without
// such a word alignX becomes Unset, which replaces the Center that LayoutRules starts with.
// Missing `lines` give 0, which means any number.
void readTextRules(const Value& from, std::string_view style, LayoutRules& rules) {
  const LayoutWords words(style);
  rules.alignX = words.has("left")     ? Alignment::Start
                 : words.has("right")  ? Alignment::End
                 : words.has("center") ? Alignment::Center
                                       : Alignment::Unset;
  rules.lines = layoutInteger(from["lines"]);
}

// The style is read twice: here for its alignment words, and by Skin::text() for the look of the
// letters on this surface.
Made makeLabel(const Value& from, Surface surface, LayoutRules& rules) {
  const std::string style = from["style"].text();
  readTextRules(from, style, rules);
  return std::make_unique<Label>(layoutText(from["text"]), Skin::text(style, surface));
}

Made makeRich(const Value& from, Surface surface, LayoutRules& rules) {
  const std::string style = from["style"].text();
  readTextRules(from, style, rules);
  return std::make_unique<RichText>(layoutText(from["text"]), Skin::text(style, surface));
}

Made makeImage(const Value& from, Surface, LayoutRules& rules) {
  auto image = std::make_unique<Sprite>();
  if (from.has("picture")) image->setPicture(from["picture"].text());
  rules.keepsShape = from["fit"].boolean();
  return image;
}

// The default size has to be set first, because the height is also the size at which the sign or
// picture is requested.
Made makeIcon(const Value& from, Surface surface, LayoutRules& rules) {
  defaultSize(rules, 40, 40);
  auto icon = std::make_unique<Sprite>();
  if (from.has("sign"))
    icon->setPicture(Skin::sign(from["sign"].text(), rules.height.value, Skin::text("quiet", surface).color));
  // Comes after the sign, so a file that gives both shows the picture.
  if (from.has("picture")) icon->setPicture(Pictures::icon(from["picture"].text(), rules.height.value));
  return icon;
}

// The style decides more than the look: Hung and Bare buttons ask for a picture of 52, others for
// 40, and a Bare button gets no default padding.
Made makeButton(const Value& from, Surface, LayoutRules& rules) {
  const Button::Style style = Button::styleNamed(from["look"].text());
  auto button = std::make_unique<Button>(layoutText(from["text"]), style);
  if (from.has("picture"))
    button->setPicture(
        Pictures::icon(from["picture"].text(), style == Button::Style::Hung || style == Button::Style::Bare ? 52 : 40));
  if (from.has("sign")) button->setSign(from["sign"].text());
  // A missing or unknown name changes nothing, so the button keeps the key it was made with.
  // "none" is a name of its own because it has to take that key away.
  const std::string key = from["key"].text();
  if (key == "back") button->setKey(Key::Back);
  if (key == "enter") button->setKey(Key::Enter);
  if (key == "space") button->setKey(Key::Space);
  if (key == "none") button->setKey({});
  if (style != Button::Style::Bare) defaultPadding(rules, 18, 12);
  return button;
}

// Compares the whole text, not its words: a missing look, or one such as "quiet gold", counts as
// not quiet.
Made makeBurst(const Value& from, Surface, LayoutRules&) {
  return std::make_unique<Burst>(from["look"].text() != "quiet");
}

// Free, so that its 1500 by 1500 pixels push no neighbours aside in a row or column.
Made makeRays(const Value&, Surface, LayoutRules& rules) {
  rules.free = true;
  defaultSize(rules, 1500, 1500);
  return std::make_unique<Rays>();
}

Made makeConfetti(const Value&, Surface, LayoutRules& rules) {
  rules.free = rules.fill = true;
  return std::make_unique<Confetti>();
}

Made makeCutout(const Value& from, Surface, LayoutRules&) {
  auto cutout = std::make_unique<Cutout>(from["cutout"].view());
  if (from["light"].boolean()) cutout->setBlend(Blend::Add);
  return cutout;
}

// The first word that fits decides. "quiet" has the same colour as a light without a look and
// differs only in the second value, 70 in place of 170.
Made makeLight(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 160, 160);
  const LayoutWords look(from["look"].view());
  return std::make_unique<GlowLight>(look.has("quiet")    ? Color::hex(0xFFB55A, 70)
                                     : look.has("cold")   ? Color::hex(0x8FB4FF, 150)
                                     : look.has("danger") ? Color::hex(0xFF6A4E, 150)
                                                          : Color::hex(0xFFB55A, 170));
}

// Lies over the whole parent instead of taking a place in its row or column. Of several colour
// words the first in this chain wins, so "lit gold" is gold.
Made makeString(const Value& from, Surface, LayoutRules& rules) {
  rules.free = rules.fill = true;
  const LayoutWords look(from["look"].view());
  auto string = std::make_unique<PaperString>(look.has("gold")    ? Color::hex(0xFFC24A)
                                              : look.has("lit")   ? Color::hex(0xFFF0C8)
                                              : look.has("quiet") ? Color::hex(0x7D72C0)
                                              : look.has("foe")   ? Color::hex(0xF5694F)
                                                                  : Color::hex(0xE0A670));
  std::vector<Vec2> points;
  // Each item is a pair of x and y. layoutNumber() keeps both within 20000 either way and turns
  // what isn't finite into 0.
  for (const Value& point : from["through"].items())
    points.push_back({layoutNumber(point.at(0)), layoutNumber(point.at(1))});
  string->setPoints(std::move(points));
  string->setSag(layoutNumber(from["sag"]));
  // Independent of the colour, so "gold dots" gives a dotted line in gold.
  string->setDotted(look.has("dots"));
  return string;
}

/// A fine line between two groups.
Made makeLine(const Value&, Surface, LayoutRules& rules) {
  auto line = std::make_unique<Panel>("line");
  // Stretches the line across the room its parent gives, unless the file chose an alignment.
  if (rules.selfAlign == Alignment::Unset) rules.selfAlign = Alignment::Fill;
  if (!rules.height) rules.height = {2, false};
  return line;
}

/// The point 0, 0 of a figure is the ground between its feet, so it takes no room of its own. It is painted at the
/// scale in the file, to stay sharp.
Made makeFigure(const Value& from, Surface, LayoutRules& rules) {
  auto figure = std::make_unique<Figure>(from["hero"].text(), rules.scale);
  // The figure has taken over the scale. Left in the rules it would count twice: 0.5 would show
  // the figure at a quarter of its size.
  rules.scale = 1;
  if (from.has("pose")) figure->setPose(from["pose"].text());
  return figure;
}

// `plays` goes before the value of `movie` itself.
Made makeMovie(const Value& from, Surface, LayoutRules&) {
  return std::make_unique<Clip>(from.has("plays") ? from["plays"].text() : from["movie"].text());
}

// A `scene` goes before the value of `place`. A missing or unknown view gives Battle.
Made makeBackdrop(const Value& from, Surface, LayoutRules& rules) {
  rules.free = rules.fill = true;
  const std::string view = from["view"].text();
  return std::make_unique<Backdrop>(from.has("scene") ? from["scene"].text() : from["place"].text(),
                                    view == "home"       ? Backdrop::View::Home
                                    : view == "hero"     ? Backdrop::View::Hero
                                    : view == "dialogue" ? Backdrop::View::Dialogue
                                    : view == "map"      ? Backdrop::View::Map
                                                         : Backdrop::View::Battle);
}

// The portrait is made for the width alone, so the default has to be filled in before.
Made makeHead(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 80, 80);
  return makePortrait(from["hero"].text(), rules.width.value);
}

Made makeShade(const Value& from, Surface, LayoutRules& rules) {
  rules.free = rules.fill = true;
  return std::make_unique<Shade>(layoutNumber(from["darkness"], 62));
}

Made makeMask(const Value& from, Surface, LayoutRules&) { return std::make_unique<Mask>(from["inverted"].boolean()); }

// A space without a length gets 0, not the -1 of LayoutRules, since a value below 0 marks a node
// that is no space.
Made makeSpace(const Value& from, Surface, LayoutRules& rules) {
  rules.space = layoutNumber(from["space"], 0);
  return std::make_unique<Node>();
}

/// Inserts the layout of another file. That layout places its own children, but the members here say where it stands.
Made makeUse(const Value& from, Surface surface, LayoutRules& rules) {
  Made made = loadLayout(from["use"].text(), surface);
  // Goes to the Label named "words" in the inserted layout, so a file used with `text` needs such
  // a child.
  if (from.has("text")) made->child<Label>("words").setText(layoutText(from["text"]));
  // The inserted layout's rules take over how children are lined up, with flow, gap and padding. A
  // size given here goes before its own: 300 by 200 used with a width of 400 becomes 400 by 200.
  // The place comes wholly from here, even where it is just the default. An inserted layout
  // without rules leaves those from here untouched.
  if (const LayoutRules* own = made->layoutRules()) {
    // A copy, because the next line overwrites `rules`.
    const LayoutRules place = rules;
    rules = *own;
    if (place.width) rules.width = place.width;
    if (place.height) rules.height = place.height;
    rules.placeLike(place);
  }
  return made;
}

/// The children go into the node "content" of the inserted layout, or into the layout itself when it has none.
Node& insideUse(Node& node, LayoutRules&) {
  Node* content = node.find("content");
  return content ? *content : node;
}

Made makeTab(const Value& from, Surface, LayoutRules&) {
  auto tab = std::make_unique<Tab>(layoutText(from["text"]), Tab::sideNamed(from["look"].text()));
  if (from.has("picture")) tab->setPicture(Pictures::icon(from["picture"].text(), 40));
  tab->setOpen(from["open"].boolean());
  return tab;
}

Made makeCheck(const Value& from, Surface surface, LayoutRules&) {
  auto box = std::make_unique<CheckBox>(layoutText(from["text"]), surface);
  box->setOn(from["on"].boolean());
  return box;
}

// The cell is made for the width, so the default size comes first.
Made makeCell(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 96, 96);
  auto cell = std::make_unique<Cell>(rules.width.value);
  if (from.has("picture")) cell->setIcon(from["picture"].text());
  cell->setQuality(layoutInteger(from["quality"]));
  cell->setCount(from["count"].text());
  return cell;
}

// Without members of its own in the file, the card costs 1 and is payable. The picture is
// requested at the width, 49 by default.
Made makeSkill(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 49, 76);
  auto card = std::make_unique<SkillCardWidget>();
  if (from.has("picture")) card->setPicture(Pictures::icon(from["picture"].text(), rules.width.value));
  card->setCost(layoutInteger(from["cost"], 1));
  card->setTitle(layoutText(from["text"]));
  card->setPayable(from["payable"].boolean(true));
  return card;
}

Made makeUniqueSkillHead(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 52, 52);
  auto head = std::make_unique<UniqueSkillHead>(from["hero"].text());
  head->setReady(from["ready"].boolean());
  return head;
}

Made makeBar(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 172, 14);
  auto bar = std::make_unique<Bar>(Bar::kindNamed(from["look"].text()));
  bar->setPercent(layoutNumber(from["percent"], 0));
  // layoutInteger() limits this: 1000000 steps become 20000.
  bar->setSteps(layoutInteger(from["steps"]));
  return bar;
}

Made makeSlider(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 240, 34);
  auto slider = std::make_unique<Slider>();
  slider->setPercent(layoutNumber(from["percent"], 0));
  slider->setSteps(layoutInteger(from["steps"]));
  return slider;
}

Made makeEdit(const Value& from, Surface, LayoutRules& rules) {
  defaultSize(rules, 280, 48);
  auto edit = std::make_unique<EditBox>(layoutText(from["hint"]), layoutInteger(from["max"]));
  edit->setSecret(from["secret"].boolean());
  // The height decides whether there are several lines: the default of 48 and even 80 give one
  // line, 81 gives several.
  edit->setMultiline(rules.height.value > 80);
  edit->setText(layoutText(from["text"]));
  return edit;
}

// Unless the rules already place it freely, the point goes to the upper right corner. In a parent
// 200 wide a point of 20 leaves 180, so `at` puts its left edge at 180 and the shift at 186: it
// stands out by 6 pixels.
Made makeRedPoint(const Value&, Surface, LayoutRules& rules) {
  defaultSize(rules, 20, 20);
  if (!rules.free) {
    rules.free = true;
    rules.at = {1, 1};
    rules.shift = {6, 6};
  }
  return std::make_unique<RedPoint>();
}

// --- moving content

ScrollView::Toward towardOf(const Value& from) {
  // Any other word, and a missing one, means Down. makePages() doesn't use this, because its
  // default is Right.
  const std::string toward = from["toward"].text();
  return toward == "right"  ? ScrollView::Toward::Right
         : toward == "both" ? ScrollView::Toward::Both
                            : ScrollView::Toward::Down;
}

/// Makes a scroll view take all the room there is, because its content doesn't tell how large the view should be. With
/// `most` the view is as high as its rows.
void takeRoom(const Value& from, LayoutRules& rules) {
  // Read before the early return, so that the rules hold it even when both sizes are given.
  rules.most = layoutNumber(from["most"], 0);
  if (rules.width && rules.height) return;
  // A view with `most` must not grow, or the room left over would decide its height and not its
  // rows. A `grow` from the file is kept, too.
  if (!rules.height && rules.most <= 0 && rules.grow <= 0) rules.grow = 1;
  if (!rules.width && rules.selfAlign == Alignment::Unset) rules.selfAlign = Alignment::Fill;
  // Only when the file gives neither size nor a free place. With a height of 300 alone, the view
  // keeps that height and is just aligned to Fill.
  if (!rules.free && !rules.width && !rules.height) rules.fill = true;
}

Made makeScroll(const Value& from, Surface, LayoutRules& rules) {
  takeRoom(from, rules);
  auto scroll = std::make_unique<ScrollView>(towardOf(from));
  scroll->setBar(from["bar"].boolean(true));
  return scroll;
}

// Only "down" turns the pages downward; everything else, "both" included, gives Right.
Made makePages(const Value& from, Surface, LayoutRules& rules) {
  takeRoom(from, rules);
  return std::make_unique<PageView>(from["toward"].text() == "down" ? ScrollView::Toward::Down
                                                                    : ScrollView::Toward::Right);
}

Made makeTable(const Value& from, Surface, LayoutRules& rules) {
  takeRoom(from, rules);
  auto table = std::make_unique<TableView>(towardOf(from));
  table->setBar(from["bar"].boolean(true));
  // Asks the file and not the rules, because LayoutRules starts with 4 columns and a gap of 12,
  // which can't be told from written values. A table without these members has one column and a
  // gap of 8.
  table->setColumns(from.contains("columns") ? rules.columns : 1);
  table->setGap(from.contains("gap") ? rules.gap : 8);
  return table;
}

/// The children go into the content of the scroll view, which also takes over the rules that line them up.
Node& insideScroll(Node& node, LayoutRules& rules) {
  auto& scroll = static_cast<ScrollView&>(node);
  // The content gets a copy, so that what follows doesn't change the rules of the view.
  auto inner = std::make_shared<LayoutRules>(rules);
  // Resets the place to the defaults. A scale kept here would count for the view and again for its
  // content: 2 would become 4.
  inner->placeLike({});
  // Without a size of its own the content becomes as large as its children need, which is what
  // there is to scroll.
  inner->width = inner->height = {};
  inner->most = 0;
  inner->free = true;
  // A file that names no flow gets a list along the scroll direction, which also lines up children
  // added by code.
  if (inner->flow == Flow::Free) {
    inner->flow = scroll.toward() == ScrollView::Toward::Right ? Flow::Row : Flow::Column;
    inner->takesAdded = true;
  }
  // Overrides even a flow from the file: with two directions the children stand where their own
  // rules put them.
  if (scroll.toward() == ScrollView::Toward::Both) inner->flow = Flow::Free;
  // Ties the content to the edges across the scroll direction and to the one where reading begins.
  // Down ties left, right and top, so the height is open; Right ties left, top and bottom, so the
  // width is open; Both ties only left and top.
  if (scroll.toward() == ScrollView::Toward::Down)
    inner->left = inner->right = inner->top = 0;
  else
    inner->left = inner->top = 0;
  if (scroll.toward() == ScrollView::Toward::Right) inner->bottom = 0;
  // Lets the content be wider than the view, which scrolling down doesn't need.
  inner->endless = scroll.toward() != ScrollView::Toward::Down;
  scroll.content().setLayoutRules(inner);
  scroll.content().setSizedByCode(false);
  // The content has these rules now. Kept here as well, a padding of 10 would count twice and make
  // 20.
  rules.flow = Flow::Free;
  rules.padding = {};
  return scroll.content();
}

/// Pages and cells go into the content, where the view places them itself.
Node& insidePages(Node& node, LayoutRules& rules) {
  // Keeps the layout rules from lining up what the view places. Unlike in insideScroll(), the
  // content gets no rules of its own.
  rules.flow = Flow::Free;
  return static_cast<ScrollView&>(node).content();
}

// Each entry gives name, members, `make`, `inside` and keepsSize. The kinds "space", "cutout",
// "movie", "place" and "use" also read a value under their own name, which `members` doesn't list.
// A name may stand here only once, since the search stops at the first.
constexpr EngineLayoutKind kKinds[] = {
    {"node", "", [](const Value&, Surface, LayoutRules&) -> Made { return std::make_unique<Node>(); }},
    {"panel", "look", makePanel},
    {"card", "look", makeCard},
    {"label", "text style lines", makeLabel},
    {"rich", "text style lines", makeRich},
    {"image", "picture fit", makeImage},
    {"icon", "picture sign", makeIcon},
    {"button", "text picture sign look key", makeButton},
    {"shade", "darkness", makeShade},
    {"mask", "inverted", makeMask},
    {"space", "", makeSpace},
    {"cutout", "light", makeCutout},
    {"light", "look", makeLight},
    {"string", "through sag look", makeString},
    {"line", "", makeLine},
    {"figure", "hero pose", makeFigure},
    {"portrait", "hero", makeHead},
    {"rays", "", makeRays},
    {"confetti", "", makeConfetti},
    {"movie", "plays", makeMovie, nullptr, true},
    {"place", "scene view", makeBackdrop},
    {"burst", "look", makeBurst},
    {"tab", "text picture look open", makeTab},
    {"check", "text on", makeCheck},
    {"cell", "picture quality count", makeCell},
    {"skill", "picture text cost payable", makeSkill},
    {"showpiece", "hero ready", makeUniqueSkillHead},
    {"bar", "look percent steps", makeBar},
    {"slider", "percent steps", makeSlider},
    {"edit", "text hint max secret", makeEdit},
    {"redpoint", "", makeRedPoint},
    {"scroll", "toward bar most", makeScroll, insideScroll},
    {"list", "toward bar most", makeScroll, insideScroll},
    {"table", "toward bar most", makeTable, insidePages},
    {"pages", "toward", makePages, insidePages},
    {"use", "text", makeUse, insideUse},
};

}  // namespace

// Compares the whole name, with upper and lower case. The result points into the constant table,
// so it stays valid and the caller must not delete it.
const EngineLayoutKind* findEngineLayoutKind(std::string_view name) {
  const auto found =
      std::find_if(std::begin(kKinds), std::end(kKinds), [name](const auto& kind) { return kind.name == name; });
  return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace qel
