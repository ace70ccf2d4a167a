#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

class PagedList;

/// What the door asks of who wants to come in: "[ Level 30, power 5000]", or that it asks nothing.
std::string clubTermsText(const Actor& screen, const ClubAuditCondition& condition);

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

/// Players who could be invited, some at a time.
class ClubInvitationMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  void fill(Node& row, const ClubMemberRecord& record);
  bool hasChair();
  ClubSystem& _clubs = get<ClubSystem>();
};

/// The terms themselves.
class ClubAuditLimitTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubAuditLimit& data);

 private:
  void refresh();
  ClubAuditLimit _most;
  ClubAuditCondition _condition;
};

}  // namespace qel
