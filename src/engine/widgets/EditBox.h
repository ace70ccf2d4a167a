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

/// A text field with a caret, selection, input methods, clipboard and a limit of characters. A tap, Tab or the first
/// letter gives it the keyboard; a tap elsewhere, Enter or Escape takes it away. Enter also presses the main button,
/// which usually sends the text. While a text is half written, the first Escape doesn't close the popup. A text that is
/// too long for the field scrolls with the caret.
class EditBox : public Node, public TextReceiver {
 public:
  enum class Event : std::uint8_t {
    // The field got the keyboard.
    Began,
    Changed,
    // The field lost the keyboard.
    Ended,
    // The text now contains a word that the word filter forbids.
    Forbidden,
    // The player wrote more than the limit allows, and the rest was left out.
    Exceeded,
  };

  explicit EditBox(std::string_view hint = {}, int maxLength = 0);
  ~EditBox() override;

  const std::string& text() const { return _text; }
  /// Whether something stands in the field, also a text that an input method is still composing.
  bool hasText() const { return !_text.empty() || !_composition.empty(); }
  std::string shownText() const override { return _secret ? std::string() : _text; }
  /// Sets the text by code. It is cut to the limit, and no event is signalled.
  void setText(std::string_view text);
  /// The most characters that the text may have; 0 for no limit.
  void setMaxLength(int characters) { _maxLength = characters; }
  int maxLength() const { return _maxLength; }
  /// Shows dots in place of letters, for passwords.
  void setSecret(bool secret);
  /// Allows several lines; Enter then begins a new one.
  void setMultiline(bool multiline);
  Label& contentLabel() { return *_label; }
  /// The text that the player has selected with keys, a drag or a double tap.
  std::string_view selectedText() const;

  /// Gives the field the keyboard. The text of a single line is selected then, so that writing replaces it.
  void focus() override;
  void resume() override;
  void leave() override;
  bool focused() const;
  /// Called when the text was sent, or used as in a search. The next text that is written replaces it.
  void markDone();
  Signal<Event>& events() { return _events; }
  /// Sets what Enter does in place of pressing the main button, as in a search.
  void onEnterKey(std::function<void()> callback) { _onEnterKey = std::move(callback); }
  /// Sets the word filter of all edit boxes. It returns true for texts that contain a forbidden word.
  static void setWordFilter(std::function<bool(std::string_view text)> forbids);

  /// Inserts characters at the caret, in place of selected ones. Also called by code, for example for a chosen emoji.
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
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  explicit EditBox(ForClone) : _maxLength(0) {}
  void onComposition(std::string_view characters) override;
  bool onKey(Key key) override;
  void onTouchElsewhere(Vec2 at) override;
  bool warnOfUnfinishedText() override;

  /// Takes the keyboard and selects the text between `anchor` and `caret`.
  void takeKeyboard(int anchor, int caret);
  /// Writes the text that an input method is still composing, because taps and leaving the field don't wait for the
  /// method.
  void takeComposition();
  /// Replaces the selected text, or inserts at the caret when none is selected.
  void replace(std::string_view with);
  void moveCaret(int to, bool selecting);
  void selectAll();
  /// The character so many lines above the caret and `across` pixels beside it, for the keys Up, Down, Home and End.
  int characterFrom(float linesUp, float across) const;
  int characterAt(Vec2 point) const;
  void selectWord();
  int length() const;
  int selectionBegin() const { return std::min(_caret, _anchor); }
  int selectionEnd() const { return std::max(_caret, _anchor); }
  /// The areas of the characters from `from` up to, not including, `to`: one rectangle a line, in the label's space.
  std::vector<Rect> areasOf(int from, int to) const;
  void showText();
  void showCaret();
  void scrollTo(Vec2 offset);
  Size textRoom() const;

  std::string _text, _hint, _composition;
  int _maxLength;
  // The number of characters before the caret
  int _caret = 0;
  // Where the selection began; the caret is its other end.
  int _anchor = 0;
  bool _secret = false, _multiline = false;
  // The player has changed the text, and it was neither sent nor given up since.
  bool _halfWritten = false;
  float _blink = 0;
  // Seconds since the last tap, to recognise a double tap
  float _sinceTap = 1;
  // How far the text has moved, left and up.
  Vec2 _scroll;
  Label* _label = nullptr;
  Signal<Event> _events;
  std::function<void()> _onEnterKey;
};

}  // namespace qel
