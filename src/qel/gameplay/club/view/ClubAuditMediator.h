#pragma once

#include <cstdint>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

class PagedList;

/// The club's applicants, and buttons to change the conditions for joining and to call for members in the chat.
class ClubAuditMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  void fill(Node& row, const ClubMemberRecord& record);
  void showCondition();
  void showRecruitTime();
  /// Seconds until the club may call for members again; 0 or less when it may now.
  std::int64_t recruitWait() const;
  void agree(const std::string& rid);
  /// "All" refuses everybody.
  void refuse(const std::string& rid);
  ClubSystem& _clubs = get<ClubSystem>();
  PagedList* _list = nullptr;
};

}  // namespace qel
