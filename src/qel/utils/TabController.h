#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

class Node;

/// Makes a group of tabs out of any buttons of a screen. Tabs are counted from 1. Tapping the open tab again does
/// nothing, and a locked tab never opens. An open button shows its children "light_1" and "light_2", a closed one
/// "dark_1" and "dark_2". Buttons of the class Tab show their state themselves.
///
///   _days = &autoManageObject(std::make_unique<TabController>(
///       client(), std::vector{&child("btn_today"), &child("btn_week")}, [this](int tab) { return show(tab); }));
///   _days->selectTabByTag(1);
class TabController : public Actor {
 public:
  /// False keeps the tab that was open.
  using Touched = std::function<bool(int tab)>;
  struct Style {
    // Locked tabs: `touched` is called for them, but they never open.
    std::vector<int> invalidButtons;
    // Tabs for which `touched` is called again when they are tapped while open.
    std::vector<int> repeatClickButtons;
    std::string soundId = "Se_Click_Common_Tab";
  };
  TabController(Client& client, std::vector<Node*> buttons, Touched touched, Style style);
  TabController(Client& client, std::vector<Node*> buttons, Touched touched)
      : TabController(client, std::move(buttons), std::move(touched), Style()) {}

  /// The open tab; 0 before one was opened.
  int selected() const { return _selected; }
  /// Does the same as a tap, without the sound.
  void selectTabByTag(int tab);
  /// Shows a tab as the open one, or none for 0, without calling `touched`.
  void setSelectButton(int tab);
  void setInvalidButtons(std::vector<int> tabs) { _style.invalidButtons = std::move(tabs); }
  void setRepeatClickButtons(std::vector<int> tabs) { _style.repeatClickButtons = std::move(tabs); }

 private:
  std::vector<Node*> _buttons;
  Touched _touched;
  Style _style;
  int _selected = 0;
};

}  // namespace qel
