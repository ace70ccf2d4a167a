/*
 * Edits a line or a block of text with caret, selection, touch and an input method. Positions
 * count characters, not bytes, and the selection lies between _anchor and _caret. Typing, pasting
 * and deleting all go through replace(), which changes _text and signals events; showText() then
 * passes the visible form to the child label, and showCaret() scrolls to the caret. Text still
 * being composed is kept apart in _composition until it is finished. The stage knows which box has
 * the keyboard, and takeKeyboard() and leave() hand it over.
 */
#include "engine/widgets/EditBox.h"

#include <cctype>
#include <cmath>
#include <utility>

#include "common/Utf8.h"
#include "engine/Action.h"
#include "engine/Device.h"
#include "engine/Fonts.h"
#include "engine/Renderer.h"

namespace qel {
namespace {

// Pixels on both sides of the text
constexpr float kPadding = 14;
// Pixels above and below a text of several lines
constexpr float kMargin = 10;
// Seconds within which a second tap makes a double tap
constexpr float kDoubleTap = 0.35f;

// One filter serves all boxes. It is created at the first call, so it doesn't depend on the order
// in which globals are initialised.
std::function<bool(std::string_view)>& wordFilter() {
  static std::function<bool(std::string_view)> filter;
  return filter;
}

/// The byte at which a character begins.
std::size_t byteOf(std::string_view text, int character) {
  // Needed wherever a character position meets the bytes of a string: in "é1", character 1 begins
  // at byte 2. Negative positions count as 0.
  return utf8Part(text, 0, static_cast<std::size_t>(std::max(0, character))).size();
}

/// The text without control characters and broken bytes. `onlyShown` also leaves out characters that no font can show.
std::string cleaned(std::string_view text, bool multiline, bool onlyShown) {
  std::string clean;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t from = at;
    // Moves `at` past the character, so that its bytes can be copied unchanged below. For a single
    // line, "a\tb\nc" becomes "a b c".
    const char32_t character = nextCharacter(text, at);
    if ((character == '\n' && !multiline) || character == '\t')
      clean += ' ';
    else if ((character >= 32 || character == '\n') && character != 127 && character != 0xFFFD &&
             (!onlyShown || Fonts::canShow(character)))
      clean += text.substr(from, at - from);
  }
  return clean;
}

}  // namespace

void EditBox::setWordFilter(std::function<bool(std::string_view)> forbids) { wordFilter() = std::move(forbids); }

EditBox::EditBox(std::string_view hint, int maxLength) : _hint(hint), _maxLength(maxLength) {
  _label = &makePart<Label>();
  _label->setName("text").setAnchor({0, 0.5f});
  setSize({280, 48});
}

EditBox::~EditBox() = default;

// --- text

int EditBox::length() const { return static_cast<int>(utf8Length(_text)); }

// Puts the caret at the end and signals no event. The text doesn't count as half written, because
// the player didn't type it.
void EditBox::setText(std::string_view text) {
  _text = cleaned(text, _multiline, false);
  if (_maxLength > 0) _text.resize(byteOf(_text, _maxLength));
  _caret = _anchor = length();
  _halfWritten = false;
  showText();
}

void EditBox::setSecret(bool secret) {
  _secret = secret;
  showText();
}

void EditBox::setMultiline(bool multiline) {
  _multiline = multiline;
  showText();
}

void EditBox::replace(std::string_view with) {
  // A password may have characters that no font can show, because only dots are shown.
  std::string added = cleaned(with, _multiline, !_secret);
  // No character can be shown, so the selected text is not replaced.
  if (added.empty() && !with.empty()) {
    if (!hasActions()) run(rock());
    return showText();
  }
  const std::size_t from = byteOf(_text, selectionBegin()), to = byteOf(_text, selectionEnd());
  // The selected characters make room for new ones. With a limit of 10, a text of 9 and 2
  // selected, 7 are left, so of 5 added characters 3 go in and Exceeded is signalled.
  const int left = length() - (selectionEnd() - selectionBegin());
  const bool exceeded = _maxLength > 0 && left + static_cast<int>(utf8Length(added)) > _maxLength;
  if (exceeded) added.resize(byteOf(added, _maxLength - left));
  const bool changed = from != to || !added.empty();
  _halfWritten |= changed;
  _text.replace(from, to - from, added);
  // selectionBegin() still gives the old beginning here, because caret and anchor haven't moved
  // yet.
  _caret = _anchor = selectionBegin() + static_cast<int>(utf8Length(added));
  showText();
  // Signalled after text, caret and label agree. A handler may act on the box, so silenced() is
  // asked again before each further event.
  if (changed) _events(Event::Changed);
  if (exceeded && !silenced()) _events(Event::Exceeded);
  if (changed && !silenced() && wordFilter() && wordFilter()(_text)) _events(Event::Forbidden);
}

std::string_view EditBox::selectedText() const {
  return utf8Part(_text, static_cast<std::size_t>(selectionBegin()),
                  static_cast<std::size_t>(selectionEnd() - selectionBegin()));
}

void EditBox::moveCaret(int to, bool selecting) {
  _caret = std::clamp(to, 0, length());
  // While selecting, the anchor stays where it is and the selection spans from there to the caret.
  if (!selecting) _anchor = _caret;
  showCaret();
}

void EditBox::selectAll() {
  _anchor = 0;
  moveCaret(length(), true);
}

int EditBox::characterAt(Vec2 point) const { return std::clamp(_label->characterAt(point), 0, length()); }

int EditBox::characterFrom(float linesUp, float across) const {
  const Vec2 foot = _label->caret(_caret);
  // The caret position is the foot of its line, so half a line more aims at the middle of a line.
  // One line up is thus 1.5 line heights above the foot. A huge `across` finds the beginning or
  // end of the line.
  return characterAt({foot.x + across, foot.y + (linesUp + 0.5f) * _label->lineHeight()});
}

std::vector<Rect> EditBox::areasOf(int from, int to) const {
  // The width of a selected line break, so that it can be seen
  constexpr float kLineEnd = 6;
  std::vector<Rect> areas;
  for (int character = from; character < to; ++character) {
    const Vec2 here = _label->caret(character), next = _label->caret(character + 1);
    // Starts a new area on each line and widens it character by character. In "ab\ncd", the range
    // 1 to 4 gives one area for "b" with the line break and one for "c".
    if (areas.empty() || areas.back().y != here.y) areas.push_back({here.x, here.y, 0, _label->lineHeight()});
    areas.back().width = (next.y == here.y ? next.x : here.x + kLineEnd) - areas.back().x;
  }
  return areas;
}

void EditBox::selectWord() {
  // Letters beyond ASCII belong to words, too. A password is one word, so that a double tap tells nothing of it.
  const auto isWord = [this](int character) {
    const char byte = _text[byteOf(_text, character)];
    return _secret || (byte & 0x80) || std::isalnum(static_cast<unsigned char>(byte));
  };
  // Grows both ways from the caret. In "ab cd" with the caret at 4, this selects 3 to 5. Between
  // two spaces nothing is selected.
  int from = _caret, to = _caret;
  while (from > 0 && isWord(from - 1)) --from;
  while (to < length() && isWord(to)) ++to;
  _anchor = from;
  moveCaret(to, true);
}

void EditBox::showText() {
  // clone() finds the label only after copyTo(), so a box may be without one for a while.
  if (!_label) return;
  TextStyle style = Skin::text({});
  std::string shown = _text;
  // The composition is put in for display only and stays out of _text. Positions after the caret
  // therefore differ between _text and the label while something is composed.
  shown.insert(byteOf(shown, _caret), _composition);
  if (_secret) {
    // One dot stands for each character, not each byte, so that caret positions still fit the
    // label.
    const std::size_t letters = utf8Length(shown);
    shown.clear();
    for (std::size_t i = 0; i < letters; ++i) shown += "\u2022";
  }
  if (shown.empty() && !focused()) {
    shown = _hint;
    style.color = Color::hex(0x8F8ABB);
  }
  if (!(style == _label->style())) _label->setStyle(style);
  _label->setWrapWidth(_multiline ? std::max(1.0f, size().width - 2 * kPadding) : 0);
  _label->setAnchor({0, _multiline ? 1 : 0.5f});
  _label->setText(shown);
  showCaret();
}

void EditBox::showCaret() {
  // Starts the blinking anew, so that the caret is visible right after it moves.
  _blink = 0;
  if (focused()) {
    // Scrolls just far enough that the caret can be seen.
    const Vec2 foot = _label->caret(_caret + static_cast<int>(utf8Length(_composition)));
    const float below = _label->size().height - foot.y, above = below - _label->lineHeight();
    const Size room = textRoom();
    // The old scroll is kept if the caret is already in view. In a room 252 wide, a caret at 300
    // allows offsets from 50 to 300, so an offset of 0 becomes 50 and one of 80 stays.
    scrollTo({std::clamp(_scroll.x, foot.x - room.width + 2, std::max(foot.x - room.width + 2, foot.x)),
              std::clamp(_scroll.y, below - room.height, std::max(below - room.height, above))});
  } else {
    scrollTo({});
  }
}

Size EditBox::textRoom() const { return {size().width - 2 * kPadding, size().height - 2 * kMargin}; }

void EditBox::scrollTo(Vec2 offset) {
  const Size room = textRoom(), text = _label->size();
  // A single line scrolls sideways only, several lines up and down only. A text that fits its room
  // gets 0. The 2 extra pixels leave space for the caret at the end.
  _scroll = {std::clamp(offset.x, 0.0f, _multiline ? 0 : std::max(0.0f, text.width - room.width + 2)),
             std::clamp(offset.y, 0.0f, _multiline ? std::max(0.0f, text.height - room.height) : 0)};
  _label->setPosition({kPadding - _scroll.x, _multiline ? size().height - kMargin + _scroll.y : size().height / 2});
}

// --- keyboard

bool EditBox::focused() const { return stage() && stage()->textReceiver() == this; }

// A single line is selected as a whole, so that typing replaces it. In several lines the caret
// goes to the end and nothing is selected.
void EditBox::focus() { takeKeyboard(_multiline ? length() : 0, length()); }
void EditBox::resume() { takeKeyboard(_anchor, _caret); }

void EditBox::takeKeyboard(int anchor, int caret) {
  if (!stage() || focused()) return;
  // The other receiver leaves first, so that it can finish its text while it still has the
  // keyboard.
  if (TextReceiver* before = stage()->textReceiver()) before->leave();
  stage()->setTextReceiver(this, worldBounds());
  needUpdates(true);
  // More than kDoubleTap, so that the tap which brings the keyboard doesn't count as a second one.
  // The time doesn't run on without the keyboard, because leave() stops the updates.
  _sinceTap = 1;
  // The wanted positions may come from a longer text, so they are cut to the present length.
  _anchor = std::min(anchor, length());
  _caret = std::min(caret, length());
  showText();
  _events(Event::Began);
}

void EditBox::leave() {
  // Finishing the composition signals events, whose handlers may take the keyboard away. Hence
  // focused() is asked afterwards.
  takeComposition();
  if (!focused()) return;
  _anchor = _caret;
  stage()->setTextReceiver(nullptr);
  needUpdates(false);
  showText();
  _events(Event::Ended);
}

void EditBox::markDone() {
  selectAll();
  _halfWritten = false;
}

bool EditBox::warnOfUnfinishedText() {
  // The mark is cleared by asking, so the player is warned once and a second call gives false
  // until something changes again.
  if (!std::exchange(_halfWritten, false) || _text.empty()) return false;
  run(rock());
  return true;
}

void EditBox::onText(std::string_view characters) {
  // The finished text takes the place of the composition, which would otherwise be shown beside
  // it.
  _composition.clear();
  replace(characters);
}

void EditBox::takeComposition() {
  if (!focused() || _composition.empty()) return;
  stage()->endComposing(_composition);
  // The composition is emptied before replace() runs, or showText() would show the same characters
  // twice.
  replace(std::exchange(_composition, {}));
}

void EditBox::onComposition(std::string_view characters) {
  // The first composed characters delete the selection. After that caret and anchor are equal, so
  // later ones delete nothing.
  if (!characters.empty() && _caret != _anchor) replace({});
  _composition = characters;
  showText();
}

bool EditBox::onKey(Key key) {
  if (!focused()) return false;
  // A key that the input method doesn't use may come frames ahead of the text that the method has finished. The space
  // bar and Backspace are used by the method itself.
  if (key != Key::Space && key != Key::Backspace) takeComposition();
  const bool selecting = Device::shiftHeld();
  const bool chosen = _caret != _anchor;
  constexpr float kFar = 1e6f;
  switch (key) {
    case Key::Back:
      _halfWritten = false;
      leave();
      break;
    case Key::Enter:
      if (_multiline) {
        replace("\n");
        break;
      }
      if (_onEnterKey) _onEnterKey();
      // The handler may have acted on the box, so this is asked before the box gives up the
      // keyboard.
      if (silenced()) break;
      leave();
      // A text that was marked as done is selected, so that the next one replaces it.
      if (!_halfWritten) selectAll();
      // Without a handler the key is reported as unused, although the box has been left.
      return _onEnterKey != nullptr;
    case Key::Delete:
      // With Shift or Control, Delete cuts the selected text.
      if (selecting || Device::controlHeld()) {
        if (!chosen || _secret) break;
        Device::setClipboard(std::string(selectedText()));
      }
      [[fallthrough]];
    case Key::Backspace:
      // Without a selection, the neighbouring character is selected and then removed like any
      // other selection. Backspace at position 0 leaves the range empty, so nothing changes and no
      // event follows.
      if (!chosen) _anchor = std::clamp(_caret + (key == Key::Delete ? 1 : -1), 0, length());
      replace({});
      break;
    case Key::Left:
      // A selection collapses to its near end, and the caret doesn't go a character further.
      moveCaret(chosen && !selecting ? selectionBegin() : _caret - 1, selecting);
      break;
    case Key::Right:
      moveCaret(chosen && !selecting ? selectionEnd() : _caret + 1, selecting);
      break;
    case Key::Up:
      moveCaret(_multiline ? characterFrom(1, 0) : 0, selecting);
      break;
    case Key::Down:
      moveCaret(_multiline ? characterFrom(-1, 0) : length(), selecting);
      break;
    case Key::Home:
      moveCaret(characterFrom(0, -kFar), selecting);
      break;
    case Key::End:
      moveCaret(characterFrom(0, kFar), selecting);
      break;
    case Key::Space:
    case Key::Tab:
      break;
    case Key::SelectAll:
      selectAll();
      break;
    case Key::Copy:
      if (chosen && !_secret) Device::setClipboard(std::string(selectedText()));
      break;
    case Key::Paste:
      replace(Device::clipboard());
      break;
  }
  return true;
}

// --- touch

bool EditBox::onTouch(const Touch& touch) {
  Node::onTouch(touch);
  if (silenced()) return true;
  const auto characterUnder = [this](Vec2 at) { return characterAt(_label->fromWorld(at)); };
  // The beginning of a touch sets the caret, and the later phases keep the anchor and select.
  if (focused() && touch.phase != Touch::Phase::Canceled) {
    // The finger may drag a selection open, also beyond the box.
    moveCaret(characterUnder(touch.at), touch.phase != Touch::Phase::Began);
  } else if (touch.phase == Touch::Phase::Ended && hits(fromWorld(touch.at))) {
    // A box without the keyboard takes it when the finger is lifted inside. Anchor and caret come
    // from the two ends of the touch, so even this first drag selects text.
    takeKeyboard(characterUnder(touch.start), characterUnder(touch.at));
  }
  if (touch.phase == Touch::Phase::Ended && focused()) {
    // A drag that has selected something is not a double tap, hence the comparison.
    if (_sinceTap < kDoubleTap && _caret == _anchor) selectWord();
    _sinceTap = 0;
  }
  return true;
}

bool EditBox::onWheel(Vec2 steps) {
  const Vec2 before = _scroll;
  scrollTo({_scroll.x, _scroll.y - steps.y * _label->lineHeight()});
  // Tells the caller whether the text moved, which it doesn't at either end or when it fits.
  return _scroll != before;
}

void EditBox::onTouchElsewhere(Vec2 at) {
  // Even a touch inside the box finishes the composition, but only one outside gives up the
  // keyboard.
  takeComposition();
  if (!hits(fromWorld(at))) leave();
}

// --- looks

Node& EditBox::setSize(Size size) {
  Node::setSize(size);
  showText();
  return *this;
}

void EditBox::update(float seconds) {
  // The caret blinks once a second: drawTree() shows it for the first 0.55 seconds.
  _blink = std::fmod(_blink + seconds, 1.0f);
  _sinceTap += seconds;
  // The field may have moved, because a list has scrolled or the window has another shape.
  if (focused()) stage()->setTextReceiver(this, worldBounds());
}

void EditBox::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, 3);
  const Rect area{0, 0, size().width, size().height};
  const bool lit = focused();
  if (lit) brush.blur(area, 11, 8, Color::hex(0xFFB55A, 90));
  brush.fill({-1.5f, -1.5f, area.width + 3, area.height + 3}, 12, lit ? Color::hex(0xFFC24A) : Color::hex(0x7D72C0));
  brush.fill(area, 11, Color::hex(0x0D0930), Color::hex(0x1D194C));
}

void EditBox::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  draw(renderer, world, look);
  renderer.pushClip({kPadding - 3, 3, size().width - 2 * kPadding + 6, size().height - 6}, world);
  const int composed = static_cast<int>(utf8Length(_composition));
  // Label positions, and so the areas and the caret, are in the space of the label, which includes
  // the scrolling.
  const Transform text = world * _label->transform();
  PaperBrush brush(renderer, text, look);
  // The selection is shown even without the keyboard, because the next text will replace it.
  for (const Rect& area : areasOf(selectionBegin(), selectionEnd())) brush.fill(area, 3, Color::hex(0xB4611F));
  // The text goes over the selection, and the underline and caret go over the text, so this order
  // must stay.
  for (const auto& child : children()) child->drawInParent(renderer, world, look);
  if (focused()) {
    for (const Rect& area : areasOf(_caret, _caret + composed))
      brush.fill({area.x, area.y, area.width, 1.6f}, 0, Color::hex(0xFFC24A));
    const Vec2 foot = _label->caret(_caret + composed);
    if (_blink < 0.55f) brush.fill({foot.x - 1, foot.y, 2.4f, _label->lineHeight()}, 1, Color::hex(0xFFC24A));
  }
  renderer.popClip();
}

std::unique_ptr<Node> EditBox::clone() const {
  std::unique_ptr<EditBox> copy(new EditBox(ForClone{}));
  copyTo(*copy);
  copy->_label = &copy->child<Label>("text");
  copy->_hint = _hint;
  copy->_maxLength = _maxLength;
  copy->_secret = _secret;
  copy->_multiline = _multiline;
  // Must come last, because it needs the label, the limit and the line mode. With _multiline still
  // false, line breaks would turn into spaces.
  copy->setText(_text);
  return copy;
}

}  // namespace qel
