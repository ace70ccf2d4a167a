#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

struct LookChoice;

/// The settings: head, frame, background and sounds, with buttons for a new name, gift codes and a message to the
/// people who run the game.
class SettingMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void onClickMotto();
  void showTune();
  void refresh();
  void showLooks();
  void showBackgrounds();
  void addChoice(std::string_view list, const LookChoice& choice, std::string_view head, std::string_view frame,
                 bool worn, std::function<void()> choose);

  SettingSystem& _settings = get<SettingSystem>();
};

}  // namespace qel
