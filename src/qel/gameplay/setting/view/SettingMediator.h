#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

struct LookChoice;

/// Who the player is to others, what they hear, and the small doors: a new name, a gift code, a word to us.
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
