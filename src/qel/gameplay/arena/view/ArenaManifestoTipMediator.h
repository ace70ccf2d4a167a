#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/keys.h"

namespace qel {

/// Edits some words, and hands them back to whoever asked.
class ArenaManifestoTipMediator : public AnsweringPopup<DeclarationEdited> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const EditDeclaration& data);
};

}  // namespace qel
