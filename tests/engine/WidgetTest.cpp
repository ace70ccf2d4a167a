/*
 * Plays a player's input to widgets on a stage and checks what they signal, show and keep. The
 * fixture places widgets at fixed rectangles, sends touches and lets time pass in frames of a
 * thirtieth of a second; keys and text go straight to the stage, or through SDL's event queue
 * where their order matters. Later widgets stand above earlier ones, which decides who gets a
 * touch or a key. Tests count signals in local variables, so connections and widgets have to be
 * used while those variables live.
 */
#include <SDL_events.h>
#include <SDL_version.h>
#include <gtest/gtest.h>

#include <cstring>

#include "engine/Backdrop.h"
#include "engine/DrawList.h"
#include "engine/Hold.h"
#include "engine/Stage.h"
#include "engine/Window.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/PageView.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/RedPoint.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/Shade.h"
#include "engine/widgets/SkillCardWidget.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Tab.h"
#include "engine/widgets/TableView.h"

namespace qel {
namespace {

// Each test gets a fixture of its own and with it an empty stage, so no widget or focus is carried
// from one test to the next.
class WidgetTest : public testing::Test {
 protected:
  template <class N>
  N& place(std::unique_ptr<N> node, Rect area) {
    N& added = stage.root().add(std::move(node));
    // With the anchor at the lower left corner, the area can be read as stage coordinates: {100,
    // 100, 200, 60} reaches from 100 to 300 across and from 100 to 160 upwards.
    added.setAnchor({0, 0}).setPosition(area.x, area.y).setSize(area.size());
    return added;
  }
  void touch(Touch::Phase phase, Vec2 at, int id = 1) { stage.touch({id, phase, at}); }
  void tap(Vec2 at) {
    touch(Touch::Phase::Began, at);
    touch(Touch::Phase::Ended, at);
  }
  // Moves in five equal parts with one frame after each, so the widget sees a speed and not a
  // jump. The finger is lifted without a rest, which lets a list glide on afterwards.
  void drag(Vec2 from, Vec2 to) {
    touch(Touch::Phase::Began, from);
    for (int i = 1; i <= 5; ++i) {
      touch(Touch::Phase::Moved, from + (to - from) * (static_cast<float>(i) / 5));
      run(0.033f);
    }
    touch(Touch::Phase::Ended, to);
  }
  void run(float seconds) {
    // Time is rounded up to whole frames: 0.033 is a little less than a frame and still gives one
    // step.
    for (; seconds > 0; seconds -= 1.0f / 30) stage.step(1.0f / 30);
  }
  Stage stage;
};

TEST_F(WidgetTest, AButtonIsTappedWhenTheFingerIsReleasedOnIt) {
  Button& button = place(std::make_unique<Button>("Sell"), {100, 100, 200, 60});
  int taps = 0, refusals = 0;
  const Connection tapped = button.tapped().connect([&] { ++taps; });
  const Connection refused = button.refused().connect([&] { ++refusals; });
  tap({150, 130});
  EXPECT_EQ(taps, 1);
  touch(Touch::Phase::Began, {150, 130});
  touch(Touch::Phase::Moved, {150, 400});
  touch(Touch::Phase::Ended, {150, 400});
  EXPECT_EQ(taps, 1) << "the finger left it";
  // The second finger comes and goes while the first still rests on the button. Only one of the
  // two releases may count.
  touch(Touch::Phase::Began, {150, 130}, 1);
  touch(Touch::Phase::Began, {160, 130}, 2);
  touch(Touch::Phase::Ended, {160, 130}, 2);
  touch(Touch::Phase::Ended, {150, 130}, 1);
  EXPECT_EQ(taps, 2) << "two fingers are one tap";
  button.setEnabled(false);
  tap({150, 130});
  // A tap from code is refused like one from a finger, hence two refusals.
  button.tap();
  EXPECT_EQ(taps, 2);
  EXPECT_EQ(refusals, 2);
}

TEST_F(WidgetTest, AHandlerMayRemoveItsButton) {
  Button& button = place(std::make_unique<Button>("Close"), {100, 100, 200, 60});
  int after = 0;
  // This handler removes the button while the button is still dealing with the end of the touch.
  // The listener of touches must nevertheless hear that end, once; the second tap finds no button
  // any more.
  const Connection first = button.tapped().connect([&] { button.remove(); });
  const Connection second =
      button.touched().connect([&](Node&, const Touch& touch) { after += touch.phase == Touch::Phase::Ended; });
  tap({150, 130});
  run(0.1f);
  tap({150, 130});
  EXPECT_EQ(after, 1);
}

TEST_F(WidgetTest, EscapeAndEnterPressTheUppermostButtons) {
  std::string pressed;
  std::vector<Connection> kept;
  const auto add = [&](const char* name, Button::Style style) {
    // The name is captured by value because it is a parameter of this helper and ends with the
    // call, long before a key is pressed.
    kept.push_back(place(std::make_unique<Button>(name, style), {0, 0, 100, 60}).tapped().connect([&pressed, name] {
      pressed += name;
    }));
  };
  add("a", Button::Style::Back);
  stage.key(Key::Back);
  Shade& shade = place(std::make_unique<Shade>(), {0, 0, 1136, 640});
  kept.push_back(stage.keyPressed().connect([&](Key) { pressed += '!'; }));
  // Now the shade covers the first button. Neither that button nor the listener of the stage hears
  // this key, so no second "a" and no "!" is added.
  stage.key(Key::Back);
  add("b", Button::Style::Close);
  add("c", Button::Style::Main);
  // Both buttons stand above the shade. Escape finds the one in the style Close and adds "b",
  // Enter finds the one in the style Main and adds "c".
  stage.key(Key::Back);
  stage.key(Key::Enter);
  shade.setVisible(false);
  EXPECT_EQ(pressed, "abc") << "a shade keeps keys from everything beneath it";
}

TEST_F(WidgetTest, APanelKeepsTouchesFromTheShadeBeneathIt) {
  Shade& shade = place(std::make_unique<Shade>(), {0, 0, 1136, 640});
  Node& cell = place(std::make_unique<Node>(), {200, 200, 400, 300});
  auto& card = cell.add(std::make_unique<Panel>("lit"));
  card.setAnchor({0, 0}).setSize({300, 300});
  int beside = 0, cells = 0;
  const Connection first = shade.tapped().connect([&] { ++beside; });
  // The panel fills the left 300 pixels of the cell, from 200 to 500. This point is on it, so the
  // shade isn't reached.
  tap({250, 250});
  EXPECT_EQ(beside, 0);
  // Still inside the cell, but right of the panel. A plain node without a listener lets the touch
  // through to the shade.
  tap({550, 250});
  EXPECT_EQ(beside, 1);
  // With a listener the cell takes touches on the panel within it: the panel stops them from going
  // down to the shade, not from going up to its parent.
  const Connection second = cell.tapped().connect([&] { ++cells; });
  tap({250, 250});
  EXPECT_EQ(cells, 1) << "what the paper stands in is still touched";
}

TEST_F(WidgetTest, AHeldButtonRepeatsAndIsNotTapped) {
  Button& button = place(std::make_unique<Button>("Eat"), {100, 100, 200, 60});
  int taps = 0, eaten = 0;
  const Connection tapped = button.tapped().connect([&] { ++taps; });
  // The first call comes after 0.4 seconds, the others every 0.1 seconds. Held for 0.9 seconds in
  // all, that makes about five; frames don't meet these times exactly, so one more or less is
  // accepted.
  const Connection held = onHold(
      button, [&] { ++eaten; }, 0.4f, 0.1f);
  touch(Touch::Phase::Began, {150, 130});
  run(0.3f);
  EXPECT_EQ(eaten, 0);
  run(0.6f);
  touch(Touch::Phase::Ended, {150, 130});
  EXPECT_NEAR(eaten, 5, 1);
  EXPECT_EQ(taps, 0);
  const int before = eaten;
  // A short tap ends before the delay does. The second that follows shows that no call is left
  // waiting.
  tap({150, 130});
  run(1);
  EXPECT_EQ(eaten, before);
  EXPECT_EQ(taps, 1);
  touch(Touch::Phase::Began, {150, 130});
  run(0.6f);
  // The finger is lifted while the button is disabled, and the repeating has to end all the same.
  // Otherwise it would go on as soon as the button is enabled again.
  button.setEnabled(false);
  touch(Touch::Phase::Ended, {150, 130});
  button.setEnabled(true);
  const int full = eaten;
  run(1);
  EXPECT_EQ(eaten, full) << "the finger has left since the button was disabled";
  touch(Touch::Phase::Began, {150, 130});
  // Removed while the finger is still down: nothing may call the handler for a button that is
  // gone.
  button.remove();
  run(1);
  EXPECT_EQ(eaten, full);
}

TEST_F(WidgetTest, AListTakesADragFromTheButtonOnIt) {
  auto& list = place(std::make_unique<ScrollView>(), {100, 100, 200, 300});
  auto& button = list.content().make<Button>("Row");
  list.setContentSize({200, 1000});
  // Content is placed from below, but a list begins at its top. The button fills the uppermost 200
  // of 1000, so on the stage it first stands from 200 to 400.
  button.setAnchor({0, 0}).setPosition(0, 800).setSize({200, 200});
  int taps = 0;
  const Connection tapped = button.tapped().connect([&] { ++taps; });
  tap({150, 300});
  EXPECT_EQ(taps, 1);
  // Begins on the button. As soon as the finger has moved far enough the list takes over, and the
  // button gets no tap from the release.
  drag({150, 250}, {150, 350});
  EXPECT_EQ(taps, 1);
  // Less than the 100 pixels of the drag is enough, as the first part may pass before the list
  // follows.
  EXPECT_GT(list.offset().y, 70);
  run(5);
  EXPECT_GT(list.offset().y, 150) << "it glides on";
  EXPECT_FALSE(list.moving());

  // Eight pulls of 270 pixels go far beyond the beginning. Three seconds after each let the list
  // glide out and return.
  for (int i = 0; i < 8; ++i) drag({150, 380}, {150, 110}), run(3);
  EXPECT_EQ(list.offset().y, 0) << "it springs back to its beginning";
  EXPECT_TRUE(stage.wheel({150, 250}, {0, -3}));
  run(2);
  // Three notches are 216 pixels, 72 for each; a negative turn goes towards the end.
  EXPECT_NEAR(list.offset().y, 216, 1);
  tap({500, 250});
  EXPECT_EQ(taps, 1);
}

class TableTest : public WidgetTest {
 protected:
  // A view of 400 over rows of 50 without gaps shows eight rows at once. Rows count from 1, so at
  // the beginning row n reaches from 400 - 50n to 450 - 50n; the tests take their tap positions
  // from this. A function for the length gives rows different heights.
  TableView& table(std::function<float(int)> length = {}) {
    auto& table = place(std::make_unique<TableView>(), {0, 0, 300, 400});
    Panel cell;
    cell.setSize({300, 50});
    cell.make<Label>().setName("text");
    table.setCell(cell);
    table.setGap(0);
    if (length) table.setRowLength(length);
    return table;
  }
};

/// Where tabs share a list, it is hidden while it still glides, and what its rows showed is gone.
TEST_F(TableTest, AHiddenListStandsStill) {
  TableView& list = table();
  int fills = 0;
  list.show(100, [&](Node&, int) { ++fills; });
  // The fast drag leaves the list gliding, which the assertion below needs: a list at rest would
  // prove nothing.
  drag({150, 100}, {150, 380});
  ASSERT_TRUE(list.moving());
  list.setVisible(false);
  // Counted anew from here, so any filling comes from the time while the list is hidden.
  fills = 0;
  run(1);
  EXPECT_EQ(fills, 0);
  list.setVisible(true);
  // Without a second argument the way to the row takes time. Hiding the list breaks it off, and
  // the target is reached when the list is shown again.
  list.showRow(90);
  list.setVisible(false);
  run(1);
  EXPECT_EQ(fills, 0);
  list.setVisible(true);
  run(0.03f);
  EXPECT_TRUE(list.cell(90)) << "where code has sent it, it stands at once";
  list.showRow(50);
  list.setVisible(false);
  run(0.1f);
  // The list still has row 50 as its goal when only five rows are left. It has to be limited to
  // these; all five fit into the view.
  list.reload(5);
  list.setVisible(true);
  run(0.1f);
  EXPECT_TRUE(list.cell(5)) << "it is not sent beyond the rows that are left";
}

/// Otherwise a hero whom that finger has taken from the list would stay in the air.
TEST_F(TableTest, ATouchEndsWhenItsCellIsScrolledAway) {
  TableView& list = table();
  int canceled = 0;
  list.show(100, [&canceled](Node& cell, int) {
    // The cell keeps the connection, so it needs no variable here and doesn't outlast what the
    // cell shows.
    cell.keep(cell.touched().connect(
        [&canceled](Node&, const Touch& touch) { canceled += touch.phase == Touch::Phase::Canceled; }));
  });
  touch(Touch::Phase::Began, list.cell(1)->worldBounds().center());
  // 1000 pixels are 20 rows, so row 1 is far out of sight and its cell is free for another row.
  // Its touch has to end as canceled, exactly once.
  list.scrollTo({0, 1000});
  run(0.1f);
  EXPECT_EQ(canceled, 1);
}

/// The list may change its order while a finger is down.
TEST_F(TableTest, AFingerMeansWhomItWasPutOn) {
  TableView& list = table();
  std::vector<int> tapped;
  list.onTap("", [&tapped](int row) { tapped.push_back(row); });
  std::string first = "Ann";
  // Gives each cell an identity besides its row number. A tap counts only if the cell has the same
  // identity at the release as at the beginning of the touch.
  list.show(3, [&](Node& cell, int row) { list.identify(cell, row == 1 ? first : "Bob"); });
  const Vec2 at = list.cell(1)->worldBounds().center();
  // Ann stays Ann and row 1 is tapped. Then Cat replaces Ann under the finger and nothing is
  // tapped. In the third round the finger is put on Cat and Cat stays, so row 1 is tapped again.
  for (const char* next : {"Ann", "Cat", "Cat"}) {
    touch(Touch::Phase::Began, at);
    first = next;
    list.reload();
    touch(Touch::Phase::Ended, at);
  }
  EXPECT_EQ(tapped, (std::vector{1, 1})) << "not when Cat took Ann's place";
}

TEST_F(TableTest, ThirtyThousandRowsNeedAHandfulOfCells) {
  TableView& list = table();
  int fills = 0, tappedRow = 0;
  list.onTap("", [&](int row) { tappedRow = row; });
  list.show(30000, [&](Node& cell, int row) {
    ++fills;
    cell.child<Label>("text").setText(std::to_string(row));
  });
  // One filling for each of the 400 / 50 visible rows, however many there are in all.
  EXPECT_EQ(fills, 8);
  // False jumps there without a glide, so no frame has to pass. The view goes just far enough to
  // show the row, which then stands at the lower edge, where the tap at height 10 hits it.
  list.showRow(20000, false);
  EXPECT_LE(list.content().children().size(), 18u);
  ASSERT_NE(list.cell(20000), nullptr);
  EXPECT_EQ(list.cell(20000)->child<Label>("text").text(), "20000");
  EXPECT_EQ(list.cell(1), nullptr);
  tap({150, 10});
  EXPECT_EQ(tappedRow, 20000);
  // Three rows are shorter than the view, so the list returns to its beginning. Row 1 is at the
  // top again, from 350 to 400.
  list.reload(3);
  EXPECT_EQ(list.offset().y, 0);
  EXPECT_EQ(list.cell(4), nullptr);
  tap({150, 390});
  EXPECT_EQ(tappedRow, 1);
}

TEST_F(TableTest, ShowingFewerRowsFillsNoRowThatIsGone) {
  TableView& list = table();
  list.show(100, [](Node&, int) {});
  list.showRow(100, false);
  int highest = 0;
  // The list still stands at row 100 when it gets the new number. It has to move back before it
  // fills cells; a row above 2 would make the caller read past the end of its data.
  list.show(2, [&](Node&, int row) { highest = std::max(highest, row); });
  EXPECT_EQ(highest, 2);
}

TEST_F(TableTest, RowsMayHaveTheirOwnHeights) {
  // Odd rows are 30 and even ones 70, on average 50, so 1000 rows make 50000. The view shows 400
  // of them, the rest can be scrolled. Row 2 begins below the first 30, at 370.
  TableView& list = table([](int row) { return row % 2 ? 30.0f : 70.0f; });
  list.show(1000, [](Node&, int) {});
  EXPECT_FLOAT_EQ(list.range().y, 50000 - 400);
  EXPECT_FLOAT_EQ(list.cell(2)->size().height, 70);
  EXPECT_FLOAT_EQ(list.cell(2)->worldBounds().top(), 370);
  list.showRow(1000, false);
  EXPECT_FLOAT_EQ(list.cell(1000)->worldBounds().y, 0);
}

TEST_F(TableTest, AListenerOfOneRowIsNeverCalledForAnother) {
  TableView& list = table();
  std::vector<int> heard;
  list.show(100,
            [&](Node& cell, int row) { cell.keep(cell.tapped().connect([&heard, row] { heard.push_back(row); })); });
  for (const int row : {50, 1, 90}) {
    list.showRow(row, false);
    // A second filling of the same row: the tap must be heard once, not twice.
    list.refresh(row);
    list.cell(row)->tap();
  }
  EXPECT_EQ(heard, (std::vector{50, 1, 90}));
}

TEST_F(WidgetTest, APageViewStopsAtWholePages) {
  auto& pages = place(std::make_unique<PageView>(), {0, 0, 400, 300});
  for (int i = 0; i < 3; ++i) pages.content().make<Node>().setSize({300, 200});
  // Gives the pages their places before anything is dragged; a page is as wide as the view, 400,
  // whatever its own size was.
  pages.laidOut();
  int told = 0;
  const Connection changed = pages.pageChanged().connect([&](int page) { told = page; });
  EXPECT_EQ(pages.pages(), 3);
  // 250 of 400 pixels is more than half a page, so the view goes on to page 2 instead of back.
  drag({350, 100}, {100, 100});
  run(2);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(pages.offset().x, 400);
  // A number beyond the last page means the last one.
  pages.showPage(9);
  run(2);
  EXPECT_EQ(pages.page(), 3);
}

TEST_F(WidgetTest, AnEditBoxKeepsItsLimitAndSignalsItsEvents) {
  auto& edit = place(std::make_unique<EditBox>("Your name", 6), {100, 100, 200, 48});
  std::string events;
  // Writes one letter for each event, chosen by its place in the enumeration, so the order of
  // events can be compared as a string.
  const Connection told =
      edit.events().connect([&](EditBox::Event event) { events += "BCEFX"[static_cast<int>(event)]; });
  // The filter is static and thus shared by all edit boxes. The end of the test has to clear it,
  // or it would judge the texts of later tests.
  EditBox::setWordFilter([](std::string_view text) { return text.find("moth") != std::string_view::npos; });
  tap({150, 120});
  ASSERT_TRUE(edit.focused());
  stage.text("Möwe");
  stage.key(Key::Left);
  stage.key(Key::Left);
  stage.key(Key::Backspace);
  // The caret stands where the second letter was deleted. The line break becomes a blank, as the
  // field has one line, and the last character is dropped: "M" + "o " + "we".
  stage.text("o\n\U0001F98B");
  EXPECT_EQ(edit.text(), "Mo we") << "no font has the last character";
  stage.key(Key::SelectAll);
  stage.text("\U0001F98B");
  EXPECT_EQ(edit.text(), "Mo we") << "a character that no font has replaces no selected text";
  stage.key(Key::Home);
  for (int i = 0; i < 3; ++i) stage.key(Key::Right);
  // Five of six characters are used, so only the "a" fits. The events so far are a B for the tap,
  // a C for each of the four changes and an X for the cut.
  stage.text("abc");
  EXPECT_EQ(edit.text(), "Mo awe") << "what is too long is cut, whole characters only";
  EXPECT_EQ(events, "BCCCCX");
  stage.key(Key::Enter);
  EXPECT_FALSE(edit.focused());
  events.clear();
  tap({150, 120});
  edit.setText("");
  // A composition isn't yet a change; the C comes with the finished text. The filter is asked when
  // the field is left, and its F comes before the E.
  stage.composition("mo");
  stage.text("moth");
  tap({800, 500});
  EXPECT_EQ(events, "BCFE");
  edit.setText("Ann\U0001F98B");
  EXPECT_EQ(edit.text(), "Ann\U0001F98B") << "text that code sets keeps characters that no font has";
  tap({150, 120});
  // The field has the keyboard while it is removed. Text that comes later must find no field, not
  // the old one.
  edit.remove();
  run(0.1f);
  stage.text("nobody hears");
  EditBox::setWordFilter({});
}

TEST_F(WidgetTest, AnEditBoxSelectsCutsAndPastes) {
  // SDL's clipboard needs its video part, so a small window without a display stands in this test,
  // though nothing is drawn in it.
  const Window clipboard({.width = 64, .height = 64, .offscreen = true});
  auto& edit = place(std::make_unique<EditBox>(), {100, 100, 300, 48});
  edit.setText("a paper moon");
  tap({390, 120});
  stage.key(Key::Home);
  stage.key(Key::Right);
  stage.key(Key::Right);
  // The state of the modifier keys is global in SDL, not part of the stage. It has to be reset
  // after each use, or the following keys would also count as shifted.
  SDL_SetModState(KMOD_SHIFT);
  stage.key(Key::End);
  SDL_SetModState(KMOD_NONE);
  EXPECT_EQ(edit.selectedText(), "paper moon");
  SDL_SetModState(KMOD_CTRL);
  // With Ctrl this key cuts. The second cut has no selection; it must neither delete a character
  // nor empty the clipboard, which the paste below still needs.
  stage.key(Key::Delete);
  stage.key(Key::Delete);
  SDL_SetModState(KMOD_NONE);
  EXPECT_EQ(edit.text(), "a ") << "a cut without a selection takes nothing";
  stage.key(Key::SelectAll);
  stage.key(Key::Paste);
  EXPECT_EQ(edit.text(), "paper moon");
  // Time for the earlier tap to be forgotten, so the next two make the pair.
  run(1);
  tap({130, 120});
  tap({130, 120});
  EXPECT_EQ(edit.selectedText(), "paper") << "a double tap takes a word";
  stage.text("half");
  EXPECT_EQ(edit.text(), "half moon");
  drag({390, 120}, {50, 120});
  EXPECT_EQ(edit.selectedText(), "half moon");
  edit.setSecret(true);
  // The clipboard still holds "paper moon" while "half moon" is selected. If copying or cutting
  // worked on a secret field, the paste would bring back "half moon" instead.
  stage.key(Key::Copy);
  SDL_SetModState(KMOD_CTRL);
  stage.key(Key::Delete);
  SDL_SetModState(KMOD_NONE);
  stage.key(Key::Paste);
  EXPECT_EQ(edit.text(), "paper moon") << "a password is never copied, nor cut";
  stage.text("\U0001F98B");
  EXPECT_TRUE(edit.text().ends_with("\U0001F98B")) << "a password may have characters that no font has";
  stage.composition("ni");
  EXPECT_EQ(edit.contentLabel().text().find("ni"), std::string::npos)
      << "a password can't be read while it is composed";
}

TEST_F(WidgetTest, TypingAndTabGiveTheKeyboardToTextFields) {
  // Stands beneath the shade and so takes part in nothing below, neither typing nor the round of
  // the Tab key.
  place(std::make_unique<EditBox>(), {100, 500, 300, 48});
  place(std::make_unique<Shade>(), {0, 0, 1136, 640});
  auto& name = place(std::make_unique<EditBox>(), {100, 400, 300, 48});
  auto& hidden = place(std::make_unique<EditBox>(), {100, 350, 300, 48});
  auto& motto = place(std::make_unique<EditBox>(), {100, 200, 300, 140});
  auto& password = place(std::make_unique<EditBox>(), {100, 100, 300, 48});
  hidden.setVisible(false);
  motto.setMultiline(true);
  motto.setText("Break");
  name.setText("Bella");
  bool isOver = false;
  const Connection ends =
      name.events().connect([&](EditBox::Event event) { isOver |= event == EditBox::Event::Ended; });
  // A blank alone gives no field the keyboard; the first letter does, and replaces what the field
  // contains.
  stage.text(" ");
  EXPECT_EQ(name.text(), "Bella");
  stage.text("Nora");
  EXPECT_EQ(name.text(), "Nora") << "nobody has to tap the first field";
  // The hidden field comes next but is skipped, so the motto gets the keyboard and the text.
  stage.key(Key::Tab);
  EXPECT_TRUE(isOver);
  stage.text(" a leg");
  EXPECT_EQ(motto.text(), "Break a leg") << "a text of several lines is continued, not replaced";
  stage.key(Key::Tab);
  stage.text("secret");
  EXPECT_EQ(name.text(), "Nora");
  EXPECT_EQ(password.text(), "secret");
  stage.key(Key::Tab);
  EXPECT_EQ(name.selectedText(), "Nora") << "from the last to the first, and none behind a shade";
  SDL_SetModState(KMOD_SHIFT);
  stage.key(Key::Tab);
  SDL_SetModState(KMOD_NONE);
  EXPECT_TRUE(password.focused());
  // Coming to a field by Tab selects its text, so "moth" replaces "secret".
  stage.text("moth");
  tap({800, 500});
  stage.composition("");
  EXPECT_FALSE(password.focused()) << "an empty composition gives the keyboard to no field";
  stage.composition("s");
  EXPECT_TRUE(password.focused());
  stage.text("s");
  EXPECT_EQ(password.text(), "moths") << "text goes to the field that had the keyboard last";
  stage.key(Key::Enter);
  stage.text("!");
  EXPECT_EQ(password.text(), "moths!") << "also after Enter";
  // Enter leaves the field and its text as they are unless the handler marks the text as done. A
  // chat line that has been sent is replaced in this way, not continued.
  password.onEnterKey([&password] { password.markDone(); });
  stage.key(Key::Enter);
  stage.text("lamp");
  EXPECT_EQ(password.text(), "lamp") << "a text that is marked as done is replaced";
}

TEST_F(WidgetTest, ATapOrAnotherFieldFinishesTheTextThatIsBeingComposed) {
  auto& line = place(std::make_unique<EditBox>(), {100, 300, 300, 48});
  auto& name = place(std::make_unique<EditBox>(), {100, 200, 300, 48});
  auto& button = place(std::make_unique<Button>("Say"), {100, 100, 200, 60});
  std::string said;
  const Connection says = button.tapped().connect([&] { said = line.text(); });
  stage.text("세");
  stage.composition("요");
  // The tap takes the composed letter into the field before the button hears of it, so the handler
  // reads both letters.
  tap({200, 130});
  EXPECT_EQ(said, "세요");
  run(0.1f);
  // The field has finished the composition itself. What the input method sends shortly afterwards
  // is the same letter once more and must be dropped.
  stage.text("요");
  EXPECT_EQ(line.text(), "세요") << "the input method only sends the same text again";
  tap({390, 320});
  stage.composition("요");
  stage.text("요");
  EXPECT_EQ(line.text(), "세요요") << "the player may write the same again";
  stage.composition("わたしはまいにちげきじょうに");
  stage.key(Key::Tab);
  // The repeated text may come in pieces. Both together are the composed text, so both are
  // dropped, and neither reaches the field that now has the keyboard.
  stage.text("わたしはまいにち");
  stage.text("げきじょうに");
  EXPECT_EQ(line.text(), "세요요わたしはまいにちげきじょうに");
  EXPECT_EQ(name.text(), "") << "the text doesn't come to the next field as well";
  stage.composition("세");
  tap({200, 130});
  // After a second no repeated text is expected any more. The same letter is then something the
  // player has written, and it is added.
  run(1);
  tap({390, 220});
  stage.text("세");
  EXPECT_EQ(name.text(), "세세") << "not all methods send the text again, and later text comes from the player";
  stage.composition("요");
  // The key first settles the composed letter and then moves the caret before it. The repeated
  // letter is dropped, and "!" goes in at the caret, so it stands left of the last letter.
  stage.key(Key::Left);
  stage.composition("");
  stage.text("요");
  stage.text("!");
  EXPECT_EQ(name.text(), "세세!요") << "the key comes before the text that it finishes";
  stage.composition("요");
  // A field that appears on top in the middle of a composition. The text belongs to the field
  // where it was begun.
  const auto& answer = place(std::make_unique<Shade>(), {0, 0, 1136, 640}).make<EditBox>();
  stage.text("요");
  EXPECT_EQ(name.text(), "세세!요요");
  EXPECT_EQ(answer.text(), "") << "the text doesn't come to a field that covers this one";
}

/// SDL reports keys before the text that an input method has made from them.
TEST_F(WidgetTest, TextIsWrittenInTheOrderOfTheKeys) {
  SDL_version used;
  SDL_GetVersion(&used);
  if (used.patch >= 50) GTEST_SKIP() << "SDL 3 keeps the order by itself, and takes no letters from a test";
  auto& edit = place(std::make_unique<EditBox>(), {100, 300, 300, 48});
  Window window({.width = 1136, .height = 640, .offscreen = true});
  const auto press = [](SDL_Keycode key, int with = KMOD_NONE) {
    // The other members start as zero, so only what the test sets reaches the window.
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.sym = key;
    event.key.keysym.mod = static_cast<Uint16>(with);
    SDL_PushEvent(&event);
  };
  const auto write = [](const char* letters) {
    SDL_Event event{.type = SDL_TEXTINPUT};
    // SDL reserves 32 bytes for the text with its final zero, so the letters given here have to be
    // shorter.
    std::strcpy(event.text.text, letters);
    SDL_PushEvent(&event);
  };
  const auto compose = [](const char* letters) {
    SDL_Event event{.type = SDL_TEXTEDITING};
    std::strcpy(event.edit.text, letters);
    SDL_PushEvent(&event);
  };
  // The usual end of a composition: the shown text is cleared, the finished text comes, and the
  // display is cleared once more.
  const auto settle = [&](const char* letters) { compose(""), write(letters), compose(""); };
  // Takes away the events that opening the window has put into the queue, so they don't mix with
  // those below.
  window.handleEvents(stage);
  compose("ㄴ");
  window.handleEvents(stage);
  // A composition is open, so these keys are what finishes it. They lie in the queue before the
  // finished syllable but have to be written after it, or the text would be ". " followed by the
  // syllable.
  press(SDLK_PERIOD), write("."), press(SDLK_SPACE), write(" ");
  compose("네"), settle("네");
  window.handleEvents(stage);
  EXPECT_EQ(edit.text(), "네. ");

  std::string said;
  // Sending clears the field. A syllable that came after Enter would then be lost from the message
  // and left in the field, which both checks below look for.
  edit.onEnterKey([&] { said = edit.text(), edit.setText(""); });
  compose("ㅇ");
  window.handleEvents(stage);
  press(SDLK_RETURN);
  compose("요"), settle("요");
  window.handleEvents(stage);
  EXPECT_EQ(said, "네. 요");
  EXPECT_EQ(edit.text(), "") << "nothing is left behind";

  // Some input methods don't clear the shown text before they replace it.
  compose("ㅋ");
  window.handleEvents(stage);
  press(SDLK_RETURN);
  // The finished letter arrives while it is still shown, and a second one follows at once. Both
  // belong before the Enter that is waiting, and neither may be counted as a repetition.
  write("ㅋ"), compose("ㅋ"), write("ㅋ"), compose("");
  window.handleEvents(stage);
  EXPECT_EQ(said, "ㅋㅋ");
  EXPECT_EQ(edit.text(), "");

  // With a French keyboard only the accent is composed.
  press(SDLK_a), write("a");
  compose("^"), settle("ê");
  window.handleEvents(stage);
  EXPECT_EQ(edit.text(), "aê");

  // Some systems report the right Alt key in this way.
  press(SDLK_q, KMOD_CTRL | KMOD_ALT), write("@"), press(SDLK_q, KMOD_CTRL), write("q");
  window.handleEvents(stage);
  EXPECT_EQ(edit.text(), "aê@");
}

TEST_F(WidgetTest, TheSpaceBarWorksWithAJapaneseInputMethod) {
  const auto& field = place(std::make_unique<EditBox>(), {100, 300, 300, 48});
  std::vector<Key> heard;
  const Connection hears = stage.keyPressed().connect([&heard](Key key) { heard.push_back(key); });
  // U+3000 is the wide blank of East Asian writing. It is taken as the space bar and, like a
  // common blank, doesn't give the keyboard to a field.
  stage.text("\u3000");
  EXPECT_EQ(heard, std::vector{Key::Space});
  EXPECT_FALSE(field.focused());
}

TEST_F(WidgetTest, EnterPressesTheMainButtonFromATextField) {
  place(std::make_unique<EditBox>(), {100, 300, 300, 48});
  auto& button = place(std::make_unique<Button>("Say", Button::Style::Main), {100, 100, 200, 60});
  int handed = 0;
  const Connection hands = button.tapped().connect([&handed] { ++handed; });
  const auto write = [this] {
    // Eight letters with 0.4 seconds after each take 3.2 seconds. That is longer than a price has
    // to be seen, which matters in the second round.
    for (const char* letter : {"m", "o", "o", "n", "b", "e", "a", "m"}) stage.text(letter), run(0.4f);
    stage.key(Key::Enter);
  };
  write();
  EXPECT_EQ(handed, 1);
  button.setCostly(true);
  // Starts the time in which the button ignores keys. Time spent typing doesn't count towards it,
  // so Enter after 3.2 seconds is still refused, and only 1.6 quiet seconds make it count.
  stage.protect(button);
  write();
  EXPECT_EQ(handed, 1) << "the player wrote and had no time to read a price";
  run(1.6f);
  stage.key(Key::Enter);
  EXPECT_EQ(handed, 2);
}

/// A finger has to move to a button first, but a key can be pressed at once. So buttons ignore keys a little longer.
TEST_F(WidgetTest, KeysPressAButtonOnlyWhenThePlayerCouldReadIt) {
  const struct {
    const char* what;
    bool isCostly;
    Key key;
    // Seconds between the appearance of the button and the key
    float after;
    // Whether the key presses the button, and whether the player taps beside it before
    bool isHeard, tapsElsewhere = false;
  } cases[] = {{"what nobody has seen", false, Key::Enter, 0.2f, false},
               {"what was seen", false, Key::Enter, 0.5f, true},
               {"a price that was seen", true, Key::Enter, 1.2f, false},
               {"a price that was read", true, Key::Enter, 1.6f, true},
               {"a price beside which somebody tapped", true, Key::Enter, 0.5f, false, true},
               {"a costly button for Escape", true, Key::Back, 0.5f, true}};
  for (const auto& one : cases) {
    auto& button = place(std::make_unique<Button>("Buy", Button::Style::Main), {100, 100, 200, 60});
    button.setCostly(one.isCostly);
    button.setKey(one.key);
    int pressed = 0;
    const Connection presses = button.tapped().connect([&pressed] { ++pressed; });
    stage.protect(button);
    run(one.after);
    if (one.tapsElsewhere) tap({800, 500});
    stage.key(one.key);
    EXPECT_EQ(pressed, one.isHeard) << one.what;
    // Otherwise the key of the next case could press this button as well.
    button.remove();
    run(0.1f);
  }
}

TEST_F(WidgetTest, NothingIsWrittenIntoACoveredField) {
  auto& edit = place(std::make_unique<EditBox>(), {100, 100, 300, 48});
  int sent = 0, answers = 0;
  edit.onEnterKey([&sent] { ++sent; });
  stage.text("half a");
  auto& news = place(std::make_unique<Shade>(), {0, 0, 1136, 640});
  auto& button = news.make<Button>("Fight", Button::Style::Main);
  const Connection taps = button.tapped().connect([&answers] { ++answers; });
  button.setCostly(true);
  stage.protect(news);
  stage.key(Key::Enter);
  // Two and a half seconds of typing would be enough to read a price, but the player was looking
  // at the text. The letters go nowhere, and the Enter after them buys nothing.
  for (const char* letter : {" ", "l", "i", "n", "e"}) run(0.5f), stage.text(letter);
  stage.key(Key::Enter);
  EXPECT_EQ(edit.text(), "half a");
  EXPECT_EQ(sent + answers, 0) << "Enter was meant for the text field";
  news.remove();
  // The field gets the keyboard back with its text unchanged and is continued, not replaced.
  stage.text("n hour");
  EXPECT_EQ(edit.text(), "half an hour");
}

TEST_F(WidgetTest, TheFirstEscapeKeepsAHalfWrittenText) {
  auto& edit = place(std::make_unique<EditBox>(), {100, 100, 300, 48});
  int left = 0;
  const Connection closes = stage.keyPressed().connect([&left](Key key) { left += key == Key::Back; });
  // Presses Escape until the listener of the stage hears it and returns how often that took. The
  // limit of nine ends the loop if the key never gets there.
  const auto pressesToLeave = [&] {
    int presses = 0;
    for (const int before = left; left == before && presses < 9; ++presses) stage.key(Key::Back);
    return presses;
  };
  stage.text("half a ");
  stage.composition("line");
  // The composed word is part of what would be lost. The first key is used up by the field, the
  // second reaches the stage.
  EXPECT_EQ(pressesToLeave(), 2) << "the first takes the keyboard from the field";
  EXPECT_EQ(pressesToLeave(), 1) << "the player has asked again, so the popup closes";
  stage.text(", and more");
  tap({800, 500});
  EXPECT_EQ(pressesToLeave(), 2) << "also when no field has the keyboard";
  // Three ways in which nothing unfinished is left in the field, so the first Escape is enough
  // again.
  const std::pair<std::function<void()>, const char*> ends[] = {
      {[&] { edit.setText("sent"); }, "code has set another text"},
      {[&] { edit.markDone(); }, "the text was marked as done"},
      {[&] { stage.key(Key::SelectAll), stage.key(Key::Backspace); }, "the text was deleted"}};
  for (const auto& [end, why] : ends) {
    stage.text("moth");
    end();
    tap({800, 500});
    EXPECT_EQ(pressesToLeave(), 1) << why;
  }
  stage.text("moth");
  tap({800, 500});
  auto& above = place(std::make_unique<Shade>(), {0, 0, 1136, 640});
  // This one is spent on the shade and doesn't count as the warning for the text beneath, which
  // still takes two.
  stage.key(Key::Back);
  above.remove();
  EXPECT_EQ(pressesToLeave(), 2) << "what covers the field is closed first";
}

TEST_F(WidgetTest, ALongTextScrollsWithItsCaret) {
  auto& edit = place(std::make_unique<EditBox>(), {100, 100, 300, 110});
  edit.setMultiline(true);
  tap({150, 150});
  for (int line = 0; line < 9; ++line) {
    stage.text("a line of its own");
    // In a field of several lines Enter begins a new one and keeps the keyboard. After nine rounds
    // the caret stands in an empty tenth line.
    stage.key(Key::Enter);
  }
  const auto shown = [&] { return edit.contentLabel().bounds(); };
  // The text is far higher than the field of 110, and its place within the field is what the
  // checks compare: the lower end is in sight now, the upper end after the way up.
  EXPECT_GT(shown().top(), 200);
  EXPECT_GE(shown().y, 0) << "the last line can be seen";
  EXPECT_TRUE(stage.wheel({150, 150}, {0, 1}));
  for (int line = 0; line < 9; ++line) stage.key(Key::Up);
  EXPECT_LE(shown().top(), 110) << "the first one, too";
  // The caret started at the left of an empty line and kept that place on its way up, so the text
  // goes before the first word.
  stage.text("Here: ");
  EXPECT_EQ(edit.text().substr(0, 7), "Here: a");
}

TEST_F(WidgetTest, SlidersAndCheckBoxesSignalOnlyWhatThePlayerDoes) {
  auto& slider = place(std::make_unique<Slider>(), {100, 100, 230, 34});
  auto& box = place(std::make_unique<CheckBox>("Sound"), {100, 300, 200, 46});
  float moved = -1;
  int changes = 0;
  const Connection first = slider.moved().connect([&](float percent) { moved = percent; });
  const Connection second = box.changed().connect([&](bool) { ++changes; });
  slider.setPercent(30);
  box.setOn(true);
  EXPECT_EQ(moved, -1);
  EXPECT_EQ(changes, 0);
  // The finger ends far right of the slider, which reaches only to 330. The value stops at 100.
  drag({120, 117}, {900, 117});
  EXPECT_EQ(moved, 100);
  // Code has switched it on before, so one tap switches it off and is the only change that is
  // signaled.
  tap({120, 320});
  EXPECT_EQ(changes, 1);
  EXPECT_FALSE(box.on());
}

TEST_F(WidgetTest, AnyCallbackMayRemoveTheNodesAroundItsWidget) {
  using Away = std::function<void()>;
  // Connects any signal, whatever arguments it has, to the removal. The node keeps the connection,
  // so it goes together with the widget in the middle of its own signal.
  const auto on = [](Node& node, auto& signal, const Away& away) {
    node.keep(signal.connect([away](auto&&...) { away(); }));
  };
  const std::pair<const char*, std::function<void(Node&, const Away&)>> cases[] = {
      {"touch", [&](Node& node, const Away& away) { on(node, node.touched(), away); }},
      {"button", [&](Node& node, const Away& away) { on(node, node.make<Button>("Go").tapped(), away); }},
      {"refusal",
       [&](Node& node, const Away& away) {
         auto& button = node.make<Button>("Go");
         button.setEnabled(false);
         on(node, button.refused(), away);
       }},
      {"check box", [&](Node& node, const Away& away) { on(node, node.make<CheckBox>("Sound").changed(), away); }},
      {"slider", [&](Node& node, const Away& away) { on(node, node.make<Slider>().moved(), away); }},
      {"edit box", [&](Node& node, const Away& away) { on(node, node.make<EditBox>().events(), away); }},
      {"typing",
       [&](Node& node, const Away& away) {
         auto& edit = node.make<EditBox>("", 1);
         node.keep(edit.events().connect([away](EditBox::Event event) {
           // Waits for a change and ignores earlier events, so the removal falls into the writing
           // itself. The limit of one character means that there is also a rest to cut.
           if (event == EditBox::Event::Changed) away();
         }));
       }},
      {"list",
       [&](Node& node, const Away& away) {
         auto& list = node.make<ScrollView>();
         list.setContentSize({300, 900});
         on(node, list.scrolled(), away);
       }},
      {"pages",
       [&](Node& node, const Away& away) {
         // The pages are stacked, as the drags below go up and down.
         auto& pages = node.make<PageView>(ScrollView::Toward::Down);
         pages.setSize({300, 200});
         for (int i = 0; i < 3; ++i) pages.content().make<Node>();
         pages.laidOut();
         on(node, pages.pageChanged(), away);
       }},
      {"link",
       [&](Node& node, const Away& away) {
         on(node, node.make<RichText>("<a href='x'>A link that is as long as its text</a>").linkTapped(), away);
       }},
  };
  for (const auto& [name, prepare] : cases) {
    Node& panel = stage.root().make<Node>();
    Node& inner = panel.make<Node>();
    inner.setAnchor({0, 0}).setPosition(100, 100).setSize({300, 200});
    // The panel holds the node that holds the widget, so the callback takes away the widget, its
    // parent and the connection that is just being called.
    prepare(inner, [&panel] { panel.remove(); });
    // Each widget fills the same area, so one set of gestures can reach all of them.
    for (const auto& child : inner.children()) child->setAnchor({0, 0}).setPosition(0, 0).setSize({300, 200});
    run(0.1f);
    drag({150, 130}, {150, 290});
    drag({150, 290}, {150, 110});
    for (const Vec2 at : {Vec2{110, 290}, {250, 200}, {110, 110}}) tap(at);
    stage.text("ab");
    run(0.5f);
    // An empty stage proves that the callback has really come; without it the panel would still be
    // there. The line below cleans up for the next case if it didn't.
    EXPECT_TRUE(stage.root().children().empty()) << name;
    stage.root().removeChildren();
  }
}

TEST_F(WidgetTest, AWidgetKeepsItsPartsWhenItsChildrenAreRemoved) {
  Button& button = place(std::make_unique<Button>("Buy"), {100, 100, 200, 60});
  CheckBox& box = place(std::make_unique<CheckBox>("Always"), {100, 200, 200, 60});
  Tab& tab = place(std::make_unique<Tab>("Bag"), {100, 300, 200, 60});
  EditBox& field = place(std::make_unique<EditBox>(), {100, 400, 200, 60});
  Cell& cell = place(std::make_unique<Cell>(), {400, 100, 100, 100});
  RedPoint& point = place(std::make_unique<RedPoint>(), {400, 300, 20, 20});
  SkillCardWidget& card = place(std::make_unique<SkillCardWidget>(), {600, 100, 100, 140});
  ScrollView& list = place(std::make_unique<ScrollView>(), {600, 300, 200, 200});
  point.setNumber(2);
  // A copy has parts of its own, and they have to be kept just as well.
  const auto copy = button.clone();
  for (Node* widget :
       std::initializer_list<Node*>{&button, &box, &tab, &field, &cell, &point, &card, &list, copy.get()}) {
    widget->make<Label>("a visitor");
    // The count contains the parts of the widget too, so one less afterwards means that the
    // visitor went and they stayed.
    const std::size_t before = widget->children().size();
    widget->removeChildren();
    EXPECT_EQ(widget->children().size(), before - 1);
  }
  run(0.1f);
  // A part can't be removed directly either; that throws instead of leaving the widget without it.
  EXPECT_THROW(button.caption().remove(), std::logic_error);
  // The button uses its caption while a finger presses it.
  tap({150, 130});
  EXPECT_EQ(button.caption().text(), "Buy");
  EXPECT_EQ(dynamic_cast<Button&>(*copy).caption().text(), "Buy");
  // From here on each call reaches a part that must still be there.
  box.setSize({220, 60});
  tab.setSize({220, 60});
  field.setText("Ann");
  cell.setCount("3");
  point.setNumber(3);
  list.setContentSize({200, 500});
  EXPECT_EQ(list.range().y, 300);
}

TEST_F(WidgetTest, ACopyIsIndependentOfItsOriginal) {
  Button button("Buy", Button::Style::Main);
  button.setEnabled(false);
  auto copy = button.clone();
  auto& other = dynamic_cast<Button&>(*copy);
  other.setText("Sell");
  EXPECT_EQ(button.caption().text(), "Buy");
  // A constructed button already has its caption. Copying must not add the one of the original to
  // it, or two texts would lie on each other.
  EXPECT_EQ(other.children().size(), 1u);
  EXPECT_FALSE(other.enabled());

  EditBox box("Your name");
  EXPECT_EQ(box.clone()->children().size(), 1u) << "the hint would stand behind what is written";

  Backdrop& place = stage.root().make<Backdrop>("court", Backdrop::View::Map);
  const auto papers = [](Node& node) {
    // A list and an atlas of its own for each count, so one drawing adds nothing to the other.
    DrawList list(std::make_shared<Atlas>());
    list.begin({1136, 640}, 1136, 640);
    node.drawInParent(list, {}, {});
    return list.corners().size();
  };
  EXPECT_EQ(papers(stage.root().add(place.clone())), papers(place)) << "the copy has the same curtains";
}

TEST_F(WidgetTest, ATappedNodeIsBrightAgainAlsoWhenTheTapStopsItsActions) {
  Node& cell = place(std::make_unique<Node>(), {0, 0, 100, 100});
  // Stopping the actions also stops the one that would make the node bright again, so the
  // brightness has to be restored without it.
  const Connection tapped = cell.tapped().connect([&cell] { cell.stopActions(); });
  touch(Touch::Phase::Began, {50, 50});
  EXPECT_LT(cell.brightness(), 0);
  touch(Touch::Phase::Ended, {50, 50});
  EXPECT_EQ(cell.brightness(), 0);
}

/// The edge of the hand that holds a phone may rest on the list.
TEST_F(WidgetTest, AListScrollsWhileAnotherFingerRestsOnIt) {
  ScrollView& list = place(std::make_unique<ScrollView>(), {0, 0, 300, 300});
  list.setContentSize({300, 900});
  touch(Touch::Phase::Began, {10, 290}, 2);
  drag({150, 50}, {150, 250});
  EXPECT_GT(list.offset().y, 100);
  // The resting finger moves a little before it is lifted. That must not push the list, and its
  // touch also ends the glide that the drag has left.
  touch(Touch::Phase::Moved, {10, 270}, 2);
  touch(Touch::Phase::Ended, {10, 270}, 2);
  const Vec2 there = list.offset();
  run(0.5f);
  EXPECT_EQ(list.offset(), there) << "the other finger has stopped it";
}

/// The list uses the cell under the resting finger again, for a row that comes to stand there.
TEST_F(WidgetTest, ARestingFingerTapsNoRowThatWasScrolledUnderIt) {
  TableView& list = place(std::make_unique<TableView>(), {0, 0, 300, 300});
  Node cell;
  cell.setSize({300, 50});
  list.setCell(cell);
  std::vector<int> tapped;
  list.onTap("", [&tapped](int row) { tapped.push_back(row); });
  list.show(100, [](Node&, int) {});
  // The ways differ in the number of drags, from 2 to 19, so the cell under the resting finger is
  // used again at different moments, perhaps just when the finger is lifted. The finger was put on
  // row 3, and no other row may be tapped in its place.
  for (int way = 100; way < 1000; way += 50) {
    touch(Touch::Phase::Began, {20, 170}, 2);
    for (int part = 0; part < way; part += 50) drag({150, 20}, {150, 80});
    touch(Touch::Phase::Ended, {20, 170}, 2);
    EXPECT_TRUE(tapped.empty()) << "after " << way << " pixels";
    // Back to the beginning, so each round starts with the same row under the finger.
    list.scrollTo({});
  }
}

TEST_F(WidgetTest, AListThatWasLockedDuringATouchScrollsAgain) {
  ScrollView& list = place(std::make_unique<ScrollView>(), {0, 0, 300, 300});
  list.setContentSize({300, 900});
  touch(Touch::Phase::Began, {150, 150});
  list.setScrollable(false);
  // The touch ends while the list is locked, and the list has to note it all the same. A finger
  // that it believed to be still down would stand in the way of the next drag.
  touch(Touch::Phase::Ended, {150, 150});
  list.setScrollable(true);
  drag({150, 50}, {150, 250});
  EXPECT_GT(list.offset().y, 100);
}

}  // namespace
}  // namespace qel
