/*
 * Makes one button of a group look open and the others closed, and asks a callback whether a
 * change may stand. Taps go through selectTabByTag(), as calls from code can, which marks the tab
 * first, then calls `_touched`, and takes the mark back on refusal.
 */
#include "qel/utils/TabController.h"

#include <algorithm>

#include "engine/widgets/Tab.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

bool has(const std::vector<int>& tabs, int tab) { return std::ranges::find(tabs, tab) != tabs.end(); }

void showOpen(Node& button, bool open) {
  if (auto* tab = dynamic_cast<Tab*>(&button)) tab->setOpen(open);
  for (const char* name : {"light_1", "light_2"})
    if (Node* light = button.find(name)) light->setVisible(open);
  for (const char* name : {"dark_1", "dark_2"})
    if (Node* dark = button.find(name)) dark->setVisible(!open);
}

}  // namespace

TabController::TabController(Client& client, std::vector<Node*> buttons, Touched touched, Style style)
    : Actor(client), _buttons(std::move(buttons)), _touched(std::move(touched)), _style(std::move(style)) {
  for (std::size_t i = 0; i < _buttons.size(); ++i) {
    // Tabs are the index plus 1, since 0 stands for no open tab.
    keep(_buttons[i]->tapped().connect([this, tab = static_cast<int>(i) + 1] {
      get<Audio>().play(_style.soundId);
      selectTabByTag(tab);
    }));
  }
  setSelectButton(0);
}

void TabController::selectTabByTag(int tab) {
  if (tab < 1 || tab > static_cast<int>(_buttons.size())) return;
  if (tab == _selected && !has(_style.repeatClickButtons, tab)) return;
  const bool locked = has(_style.invalidButtons, tab);
  const int before = _selected;
  if (!locked) setSelectButton(tab);
  // The tab is marked before `_touched` runs, so selected() already gives the new one there. With
  // tab 1 open, a tap on 2 marks 2; if `_touched` answers false, 1 is marked again.
  const bool opens = !_touched || _touched(tab);
  // Goes back to the tab that was open before, unless `_touched` has opened another one.
  if (!opens && !locked && _selected == tab) setSelectButton(before);
}

void TabController::setSelectButton(int tab) {
  _selected = tab;
  for (std::size_t i = 0; i < _buttons.size(); ++i) showOpen(*_buttons[i], static_cast<int>(i) + 1 == tab);
}

}  // namespace qel
