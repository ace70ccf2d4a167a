#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/PlaceTag.h"

namespace qel {

class EditBox;

/// The popup in which the player writes a letter to all members of his club, or to all players of his camp.
class ClubMailTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GroupLetter& data);

 private:
  /// Prepares the letter for the player's club.
  void writeToClub();
  void insertPlace(const LetterPlace& place);
  void showTooLong();
  void send();

  GroupLetter _letter;
  PlaceTag _tag;
  EditBox* _field = nullptr;
};

}  // namespace qel
