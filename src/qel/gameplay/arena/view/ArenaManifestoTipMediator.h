#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/keys.h"

namespace qel {

/// Edits a short text, and returns it to the caller.
class ArenaManifestoTipMediator : public AnsweringPopup<DeclarationEdited> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const EditDeclaration& data);
};

}  // namespace qel
