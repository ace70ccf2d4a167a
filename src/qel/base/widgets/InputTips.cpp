/*
 * Connects listeners to a text field's events and gives the connections to the screen to keep. The
 * listeners hold plain references, so the screen, the field and the button must exist for as long
 * as those connections do.
 */
#include "qel/base/widgets/InputTips.h"

#include <utility>

#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "legs/StringChecker.h"
#include "qel/base/BaseWidget.h"

namespace qel {

void tellInputLimits(ScreenPart& screen, EditBox& field) {
  screen.keep(field.events().connect([&screen, &field](EditBox::Event event) {
    if (event == EditBox::Event::Forbidden) screen.showTip(screen.text("Common_Tip1"));
    if (event == EditBox::Event::Exceeded)
      screen.showTip(screen.text("Tips_WordNumber_Limit", Value::map({{"number", field.maxLength()}})));
  }));
}

void treatAsSuggestion(ScreenPart& screen, EditBox& field) {
  // `written` follows the text of the latest Changed event. A field that begins with any other
  // text got it without such an event, so markDone() is called on it.
  screen.keep(field.events().connect([&field, written = std::string()](EditBox::Event event) mutable {
    if (event == EditBox::Event::Changed) written = field.text();
    if (event == EditBox::Event::Began && field.text() != written) field.markDone();
  }));
}

void refuseBadWords(ScreenPart& screen, EditBox& field, Node& button, std::string_view tip, std::string before) {
  tellInputLimits(screen, field);
  screen.keep(field.events().connect(
      [&screen, &field, &button, tip = std::string(tip), before = std::move(before)](EditBox::Event event) {
        // An unchanged text passes, even if forbidden since: otherwise the player could never leave the field.
        if (event != EditBox::Event::Ended || field.text() == before) return;
        if (!StringChecker(screen.world()).isAllofCharForbidden(field.text())) return;
        // `before` is fixed when the listener is connected: a text accepted later doesn't become
        // the one to return to.
        field.setText(before);
        field.focus();
        screen.client().stage().protect(button);
        screen.showTip(screen.text(tip));
      }));
}

}  // namespace qel
