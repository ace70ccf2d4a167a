#include "engine/widgets/EditBox.h"

#include <SDL2/SDL_clipboard.h>

#include <algorithm>
#include <cmath>

namespace qel {
namespace {

constexpr float kPadding = 14;

std::function<bool(std::string_view)>& wordFilter() {
  static std::function<bool(std::string_view)> filter;
  return filter;
}

bool startsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

int countCharacters(std::string_view text) { return static_cast<int>(std::count_if(text.begin(), text.end(), startsCharacter)); }

/// The byte at which a character begins.
std::size_t byteOf(std::string_view text, int character) {
  std::size_t at = 0;
  for (; at < text.size(); ++at)
    if (startsCharacter(text[at]) && character-- == 0) break;
  return at;
}

std::string_view firstCharacters(std::string_view text, int count) { return text.substr(0, byteOf(text, std::max(0, count))); }

/// Typed and pasted text without control characters.
std::string cleaned(std::string_view text, bool multiline) {
  std::string clean;
  for (const char byte : text) {
    if (byte == '\n' && multiline) clean += byte;
    else if (byte == '\n' || byte == '\t') clean += ' ';
    else if (static_cast<unsigned char>(byte) >= 32 && byte != 127) clean += byte;
  }
  return clean;
}

}  // namespace

void EditBox::setWordFilter(std::function<bool(std::string_view)> forbids) { wordFilter() = std::move(forbids); }

EditBox::EditBox(std::string_view hint, int maxLength) : _hint(hint), _maxLength(maxLength) {
  _label = &make<Label>();
  _label->setName("text").setAnchor({0, 0.5f});
  setSize({280, 48});
}

EditBox::~EditBox() = default;

// --- text

void EditBox::setText(std::string_view text) {
  _text = cleaned(text, _multiline);
  if (_maxLength > 0) _text = std::string(firstCharacters(_text, _maxLength));
  _caret = countCharacters(_text);
  showText();
}

void EditBox::setHint(std::string_view hint) {
  _hint = hint;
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

void EditBox::replace(int count, std::string_view with) {
  std::string added = cleaned(with, _multiline);
  count = std::min(count, _caret);
  const int room = _maxLength > 0 ? _maxLength - (countCharacters(_text) - count) : countCharacters(added);
  const bool exceeded = countCharacters(added) > room;
  if (exceeded) added = std::string(firstCharacters(added, room));
  const std::size_t from = byteOf(_text, _caret - count), to = byteOf(_text, _caret);
  const bool changed = from != to || !added.empty();
  _text.replace(from, to - from, added);
  _caret += countCharacters(added) - count;
  showText();
  if (changed) _events(Event::Changed);
  if (exceeded && !silenced()) _events(Event::Exceeded);
  if (changed && !silenced() && wordFilter() && wordFilter()(_text)) _events(Event::Forbidden);
}

void EditBox::showText() {
  if (!_label) return;
  TextStyle style = Skin::text({});
  std::string shown = _text;
  if (_secret) {
    shown.clear();
    for (int i = countCharacters(_text); i > 0; --i) shown += "\u2022";
  }
  if (!_composition.empty()) shown.insert(byteOf(shown, _caret), _composition);
  if (shown.empty() && !focused()) {
    shown = _hint;
    style.color = Color::hex(0x8F8ABB);
  }
  if (!(style == _label->style())) _label->setStyle(style);
  _label->setWrapWidth(_multiline ? std::max(1.0f, size().width - 2 * kPadding) : 0);
  _label->setText(shown);
  showCaret();
}

void EditBox::showCaret() {
  _blink = 0;
  const float room = size().width - 2 * kPadding, width = _label->textSize().width;
  if (_multiline) {
    _label->setAnchor({0, 1});
    _label->setPosition({kPadding, size().height - 10});
    return;
  }
  const float at = focused() ? _label->caret(_caret + countCharacters(_composition)).x : 0;
  _scroll = std::clamp(_scroll, at - room + 2, std::max(at - room + 2, at));
  _scroll = std::clamp(_scroll, 0.0f, std::max(0.0f, width - room + 2));
  _label->setPosition({kPadding - _scroll, size().height / 2});
  if (focused()) stage()->setTextReceiver(this, worldBounds());
}

// --- keyboard

bool EditBox::focused() const { return stage() && stage()->textReceiver() == this; }

void EditBox::focus() {
  if (!stage() || focused()) return;
  stage()->setTextReceiver(this, worldBounds());
  needUpdates(true);
  showText();
  _events(Event::Began);
}

void EditBox::leave() {
  if (!focused()) return;
  _composition.clear();
  stage()->setTextReceiver(nullptr);
  needUpdates(false);
  _scroll = 0;
  showText();
  _events(Event::Ended);
}

void EditBox::onText(std::string_view characters) {
  _composition.clear();
  replace(0, characters);
}

void EditBox::onComposition(std::string_view characters) {
  _composition = characters;
  showText();
}

bool EditBox::onKey(Key key) {
  if (!focused()) return false;
  const int length = countCharacters(_text);
  switch (key) {
    case Key::Back: leave(); return true;
    case Key::Enter:
      if (_multiline) {
        replace(0, "\n");
        return true;
      }
      _events(Event::Return);
      if (!silenced()) leave();
      return true;
    case Key::Backspace:
      if (_caret > 0) replace(1, {});
      return true;
    case Key::Delete:
      if (_caret < length) ++_caret, replace(1, {});
      return true;
    case Key::Left: _caret = std::max(0, _caret - 1); break;
    case Key::Right: _caret = std::min(length, _caret + 1); break;
    case Key::Home: _caret = 0; break;
    case Key::End: _caret = length; break;
    case Key::Paste:
      if (char* pasted = SDL_GetClipboardText()) {
        const std::string text = pasted;
        SDL_free(pasted);
        replace(0, text);
      }
      return true;
    case Key::Copy:
      if (!_secret) SDL_SetClipboardText(_text.c_str());
      return true;
    default: return true;
  }
  showCaret();
  return true;
}

// --- touch

bool EditBox::onTouch(const Touch& touch) {
  Node::onTouch(touch);
  if (touch.phase != Touch::Phase::Ended || silenced() || !hits(fromWorld(touch.at))) return true;
  focus();
  if (!focused()) return true;
  _caret = std::clamp(_label->characterAt(_label->fromWorld(touch.at)), 0, countCharacters(_text));
  showCaret();
  return true;
}

void EditBox::onTouchElsewhere(Vec2 at) {
  if (!hits(fromWorld(at))) leave();
}

// --- looks

Node& EditBox::setSize(Size size) {
  Node::setSize(size);
  showText();
  return *this;
}

void EditBox::update(float seconds) { _blink = std::fmod(_blink + seconds, 1.0f); }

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
  for (const auto& child : children()) child->visit(renderer, world, look);
  if (focused() && _blink < 0.55f) {
    const Vec2 foot = _label->transform()(_label->caret(_caret + countCharacters(_composition)));
    PaperBrush(renderer, world, look).fill({foot.x - 1, foot.y, 2.4f, _label->lineHeight()}, 1, Color::hex(0xFFC24A));
  }
  renderer.popClip();
}

std::unique_ptr<Node> EditBox::clone() const {
  auto copy = std::make_unique<EditBox>(_hint, _maxLength);
  copy->removeChildren();
  copyTo(*copy);
  copy->_label = &copy->child<Label>("text");
  copy->_secret = _secret;
  copy->_multiline = _multiline;
  copy->setText(_text);
  return copy;
}

}  // namespace qel
