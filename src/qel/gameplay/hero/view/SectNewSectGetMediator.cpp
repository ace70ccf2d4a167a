#include "qel/gameplay/hero/view/SectNewSectGetMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

void SectNewSectGetMediator::enterWithData(const NewSect& data) {
  get<SectSystem>().getSectListOj().setNewStatus(false);
  client().storage().set(client().roleId() + data.sectId, true);
  const Sect* sect = get<SectSystem>().getSectById(data.sectId);
  if (!sect) return after(0, [this] { close(); });
  setText("main.title", text("Sect_BookText16", Value::map({{"sect", sect->getName()}})));
  setText("main.book.name", sect->getName());
  // of "Sect_3"
  const std::string number = data.sectId.substr(data.sectId.find('_') + 1);
  view().child<Sprite>("main.book.sign").setPicture(Pictures::icon("sect" + number, 120));
}

}  // namespace qel
