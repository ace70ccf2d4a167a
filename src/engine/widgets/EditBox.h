#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"

namespace qel {

/// A field to write in: caret, selection, input methods, clipboard, a limit of characters. A tap, Tab or the first
/// letter gives it the keyboard; a tap elsewhere, Enter or Escape takes it away. Enter also hands in what is written:
/// it goes on to the main button. No window closes at the first Escape over what is half written there. A text that is
/// too long for it scrolls with the caret.
class EditBox : public Node, public TextReceiver {
 public:
  enum class Event : std::uint8_t {
    // It got the keyboard.
    Began,
    Changed,
    // It lost the keyboard.
    Ended,
    // What stands there now holds a word of the word filter.
    Forbidden,
    // What went beyond the limit was left out.
    Exceeded,
  };

  explicit EditBox(std::string_view hint = {}, int maxLength = 0);
  ~EditBox() override;

  const std::string& text() const { return _text; }
  std::string shownText() const override { return _secret ? std::string() : _text; }
  /// By code: cut to the limit, and told to nobody.
  void setText(std::string_view text);
  void setHint(std::string_view hint);
  /// In characters; 0 is without end.
  void setMaxLength(int characters) { _maxLength = characters; }
  int maxLength() const { return _maxLength; }
  /// Dots in place of letters.
  void setSecret(bool secret);
  /// Several lines; Enter then begins a new one.
  void setMultiline(bool multiline);
  Label& contentLabel() { return *_label; }
  /// What keys, a drag or a double tap have chosen.
  std::string_view selectedText() const;

  /// What stands in a single line is chosen then, so that writing replaces it.
  void focus() override;
  void resume() override;
  void leave() override;
  bool focused() const;
  /// What stands there has served, as in a search, or was handed in: what is written next takes its place.
  void settle();
  Signal<Event>& events() { return _events; }
  /// In place of pressing the main button, as in a search.
  void onEnterKey(std::function<void()> deed) { _onEnterKey = std::move(deed); }
  /// True for texts that hold a forbidden word; one for all edit boxes.
  static void setWordFilter(std::function<bool(std::string_view text)> forbids);

  /// Also by code that writes for the player: a picture that he has chosen, or a line that comes back.
  void onText(std::string_view characters) override;
  bool onTouch(const Touch& touch) override;
  bool onWheel(Vec2 steps) override;
  Node& setSize(Size size) override;
  void laidOut() override { showText(); }
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  struct Empty {};
  explicit EditBox(Empty) : _maxLength(0) {}
  void onComposition(std::string_view characters) override;
  bool onKey(Key key) override;
  void onTouchElsewhere(Vec2 at) override;
  bool holdsBack() override;

  /// What an input method still shows is written now: whoever taps or leaves doesn't wait for it.
  void takeComposition();
  /// In place of what is selected.
  void replace(std::string_view with);
  void moveCaret(int to, bool selecting);
  void chooseAll();
  /// The caret's character one line up or down, or at an end of its own line.
  int characterFrom(float linesUp, float across) const;
  int characterAt(Vec2 point) const;
  void selectWord();
  int length() const;
  int selectionBegin() const { return std::min(_caret, _anchor); }
  int selectionEnd() const { return std::max(_caret, _anchor); }
  /// What the characters from `from` up to, not including, `to` cover: one rectangle a line, in the label's space.
  std::vector<Rect> areasOf(int from, int to) const;
  void showText();
  void showCaret();
  void scrollTo(Vec2 offset);
  Size textRoom() const;

  std::string _text, _hint, _composition;
  int _maxLength;
  // Characters before it
  int _caret = 0;
  // Where the selection began; the caret is its other end.
  int _anchor = 0;
  bool _secret = false, _multiline = false;
  // Somebody has written there, and neither he nor code is done with it.
  bool _halfWritten = false;
  float _blink = 0;
  // Seconds
  float _sinceTap = 1;
  // How far the text has moved, left and up.
  Vec2 _scroll;
  Label* _label = nullptr;
  Signal<Event> _events;
  std::function<void()> _onEnterKey;
};

}  // namespace qel
