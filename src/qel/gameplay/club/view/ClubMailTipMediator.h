#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/PlaceTag.h"

namespace qel {

class EditBox;

/// A letter to all members, or to the camp.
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
