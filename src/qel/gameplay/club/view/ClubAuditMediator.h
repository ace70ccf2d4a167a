#pragma once

#include <cstdint>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

class PagedList;

/// Who stands at the door, the terms of coming in, and the call for members.
class ClubAuditMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  void fill(Node& row, const ClubMemberRecord& record);
  void showCondition();
  void showRecruitTime();
  std::int64_t recruitWait() const;
  void agree(const std::string& rid);
  ClubSystem& _clubs = get<ClubSystem>();
  PagedList* _list = nullptr;
};

}  // namespace qel
