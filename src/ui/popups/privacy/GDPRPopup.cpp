/*
 * Lets the player request a copy of their personal data, follow that request, and delete the data.
 * The PrivacyPopups functions at the end open the popups and connect them through actions: the
 * submit popup leads to the status popup, a closed request leads back to submitting, and a
 * confirmed deletion leads to the goodbye popup. While GDPRManager handles a request, SetWaiting
 * swaps the content for a loading display and locks the popup. The answers arrive in callbacks
 * that hold the popup by a handle, because it may be gone by then.
 */
#include "ui/popups/privacy/GDPRPopup.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/network/AddressText.h"
#include "framework/network/HttpClient.h"
#include "framework/values/Guid.h"
#include "presentation/popups/PrivacyPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/consent/GDPRManager.h"
#include "ui/popups/general/MultiActionPopup.h"
#include "ui/popups/general/SimpleInfoPopup.h"

namespace {

void ShowText(const Handle<Label>& label, const std::string& text) {
  if (label) label->Text = TextLayout::Escape(text);
}

void OpenError() {
  // A failure without a connection is reported as such, and any other failure as a general error.
  if (DeviceInfo::HasInternet()) {
    ProblemPopups::ShowGeneralErrorPopup();
  } else {
    ProblemPopups::ShowNoInternetPopup();
  }
}

/// Browsers reject servers that have a key in place of a certificate, so the game downloads their pages.
void OpenRequestPage(const std::string& address) {
  const ServerAddress& server = HttpClient::OwnServer;
  // Only addresses that begin with the own server's Url, and only when that server has a Key, are
  // downloaded. All others go directly to the browser.
  if (server.Key.empty() || !address.starts_with(server.Url)) return ProblemPopups::OpenPage(address);
  const std::string file = GDPRManager::GetPageFile();
  // The callback keeps its own copy of the file name, since the response may arrive after this
  // function has returned.
  Services::Need<HttpClient>().Send({.Url = address, .SaveAs = file}, [file](const HttpResponse& response) {
    response.IsSuccess() ? ProblemPopups::OpenPage(FileAddress(file)) : OpenError();
  });
}

void ShowIncorrectTextError() {
  ProblemPopups::ShowGeneralErrorPopup("GDPR_Error_Incorrect_Text");
}

}  // namespace

void GDPRPopup::SetWaiting(bool isWaiting, const Handle<EngineObject>& loading,
                           const Handle<EngineObject>& rest) {
  // AllowsBackKey reads this flag, so the back key and the close button are locked together. Each
  // path out of a request must either call SetWaiting with false or close the popup, otherwise the
  // player is stuck in it.
  _isWaiting = isWaiting;
  if (loading) loading->SetActive(isWaiting);
  if (rest) rest->SetActive(!isWaiting);
  if (CloseButton) CloseButton->Object().SetActive(!isWaiting);
}

void GDPRPopup::Leave(const Action& next) {
  // The argument usually refers to a member of this popup, such as OnError. The copy keeps the
  // action usable if closing destroys the popup.
  const Action action = next;
  Close();
  SafeInvoke(action);
}

void GDPRRequestDataSubmitPopup::Describe(Fields& fields) {
  GDPRPopup::Describe(fields);
  fields("LoadingContainer", LoadingContainer);
  fields("CodeContainer", CodeContainer);
  fields("CodeInput", CodeInput, FieldRule::Required);
  fields("CodeLbl", CodeLbl);
  fields("SubmitBtn", SubmitBtn, FieldRule::Required);
}

void GDPRRequestDataSubmitPopup::OnStart() {
  OnTap(SubmitBtn, [this] { SubmitSelected(); });
  CodeInput->SetText("");
  SetWaiting(false, LoadingContainer, CodeContainer);
  std::string code = MakeGuid().substr(0, 8);
  // The cast to unsigned char is needed because toupper is undefined for negative values. A GUID
  // that begins with 3f2a91bc gives the code 3F2A91BC.
  for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  SetupCode(code);
}

void GDPRRequestDataSubmitPopup::SetupCode(const std::string& code) {
  _code = code;
  ShowText(CodeLbl, code);
}

void GDPRRequestDataSubmitPopup::SubmitSelected() {
  // The comparison is exact: for the code 3F2A91BC, the input 3f2a91bc is an error. The popup then
  // stays open with the same code, so the player can correct the text.
  if (CodeInput->Text() != _code) return ShowIncorrectTextError();
  SetWaiting(true, LoadingContainer, CodeContainer);
  // If the popup is gone when the answer arrives, the handle is null and neither action runs.
  const Handle<GDPRRequestDataSubmitPopup> self = this;
  GDPRManager::Portability(
      [self](const std::string&) {
        if (self) self->Leave(self->OnSubmit);
      },
      [self](const std::string&) {
        if (self) self->Leave(self->OnError);
      });
}

void GDPRRequestDataStatusPopup::Describe(Fields& fields) {
  GDPRPopup::Describe(fields);
  fields("LoadingContainer", LoadingContainer);
  fields("StatusContainer", StatusContainer);
  fields("TitleLbl", TitleLbl);
  fields("SubtitleLbl", SubtitleLbl);
  fields("CodeLbl", CodeLbl);
  fields("BodyLbl", BodyLbl);
  fields("WebsiteLbl", WebsiteLbl);
  fields("GoToWebBtn", GoToWebBtn);
}

void GDPRRequestDataStatusPopup::OnStart() {
  OnTap(GoToWebBtn, [this] { GoToWeb(); });
  // A given status is shown directly, without asking the back end. This is the case right after a
  // submission.
  if (!_overrideStatus.empty()) {
    SetWaiting(false, LoadingContainer, StatusContainer);
    return SetupStatus(_overrideStatus);
  }
  SetWaiting(true, LoadingContainer, StatusContainer);
  const Handle<GDPRRequestDataStatusPopup> self = this;
  GDPRManager::CheckPortability(
      [self](const std::string& status) {
        if (!self) return;
        // A closed request has no status text, as GetSimplifiedStatus doesn't list it. The popup
        // leaves while still waiting, so no content appears briefly before the next popup opens.
        if (status == GDPRManager::GDPRPortabilityStatus_Closed) return self->Leave(self->OnGenerateRequest);
        self->SetWaiting(false, self->LoadingContainer, self->StatusContainer);
        self->SetupStatus(status);
      },
      [self](const std::string&) {
        if (self) self->Leave(self->OnError);
      });
}

// The result becomes the ending of the text keys in SetupStatus: InProgress gives
// GDPR_RequestStatus_Title_InProgress. Three back-end states share that word, so each new result
// needs its own title, subtitle and body texts. A status that isn't listed gives an empty ending.
std::string GDPRRequestDataStatusPopup::GetSimplifiedStatus(const std::string& status) {
  if (status == GDPRManager::GDPRPortabilityStatus_Sent) return "Requested";
  if (status == GDPRManager::GDPRPortabilityStatus_Completed) return "Done";
  const bool isWorkedOn = status == GDPRManager::GDPRPortabilityStatus_Initiated ||
                          status == GDPRManager::GDPRPortabilityStatus_Opened ||
                          status == GDPRManager::GDPRPortabilityStatus_InProgress;
  return isWorkedOn ? "InProgress" : "";
}

void GDPRRequestDataStatusPopup::SetupStatus(const std::string& status) {
  const std::string simple = GetSimplifiedStatus(status);
  ShowText(CodeLbl, GDPRManager::GetClaimCode());
  LocalizedRichUiText::Show(TitleLbl, "GDPR_RequestStatus_Title_" + simple);
  LocalizedRichUiText::Show(SubtitleLbl, "GDPR_RequestStatus_Subtitle_" + simple);
  LocalizedRichUiText::Show(BodyLbl, "GDPR_RequestStatus_Body_" + simple);
  // The label shows the address obtained with false, while GoToWeb opens the one obtained with
  // true.
  ShowText(WebsiteLbl, GDPRManager::GetGDPRUrl(false));
}

void GDPRRequestDataStatusPopup::GoToWeb() {
  OpenRequestPage(GDPRManager::GetGDPRUrl(true));
}

void GDPRDeleteDataSubmitPopup::Describe(Fields& fields) {
  GDPRPopup::Describe(fields);
  fields("LoadingContainer", LoadingContainer);
  fields("StatusContainer", StatusContainer);
  fields("CodeLbl", CodeLbl);
  fields("DeleteInput", DeleteInput, FieldRule::Required);
  fields("SubmitBtn", SubmitBtn, FieldRule::Required);
}

void GDPRDeleteDataSubmitPopup::OnStart() {
  OnTap(SubmitBtn, [this] { SubmitSelected(); });
  ShowText(CodeLbl, Code);
  DeleteInput->SetText("");
  SetWaiting(false, LoadingContainer, StatusContainer);
}

void GDPRDeleteDataSubmitPopup::SubmitSelected() {
  // The player must type the phrase exactly, with its capitals and spaces.
  if (DeleteInput->Text() != Code) return ShowIncorrectTextError();
  SetWaiting(true, LoadingContainer, StatusContainer);
  const Handle<GDPRDeleteDataSubmitPopup> self = this;
  // Unlike in the other popups, success is also handled when this popup is gone: the goodbye popup
  // must still open, because its OnStart calls RevokeLocal.
  GDPRManager::RightToBeForgotten(
      [self](const std::string&) {
        // The data has been deleted, even if the popup was closed meanwhile.
        const Action next = self ? self->OnDelete : [] { PrivacyPopups::OpenGDPRDeleteGoodbyePopup(); };
        // The action was copied before this call, so it can still run if closing destroys the
        // popup.
        if (self) self->Close();
        SafeInvoke(next);
      },
      [self](const std::string&) {
        if (self) self->Leave(self->OnError);
      });
}

void GDPRGoodbyePopup::Describe(Fields& fields) {
  GDPRPopup::Describe(fields);
  fields("WebsiteBtn", WebsiteBtn);
  fields("QuitBtn", QuitBtn);
  fields("WebsiteLbl", WebsiteLbl);
  fields("CodeLbl", CodeLbl);
}

void GDPRGoodbyePopup::OnStart() {
  OnTap(WebsiteBtn, [this] { Website(); });
  OnTap(QuitBtn, [this] { GetEngine().Quit(); });
  ShowText(CodeLbl, GDPRManager::GetClaimCode());
  ShowText(WebsiteLbl, GDPRManager::GetGDPRUrl(false));
  // The claim code and the addresses are read before RevokeLocal removes the local data. The
  // address is kept in a member so that Website doesn't need the manager afterwards.
  _address = GDPRManager::GetGDPRUrl(true);
  GDPRManager::RevokeLocal();
}

void GDPRGoodbyePopup::Website() {
  OpenRequestPage(_address);
}

Popup* PrivacyPopups::OpenGDPRDataPopup() {
  auto* popup = Open<MultiActionPopup>("GDPR_MyData");
  if (!popup) return nullptr;
  // The order of the actions is that of the buttons: first the copy of the data, then the
  // deletion.
  popup->Populate({[popup] {
                     popup->Close();
                     // An existing claim code belongs to an earlier request, so its status is
                     // shown instead of a new form.
                     if (GDPRManager::HasClaimCode()) {
                       OpenGDPRRequestStatusPopup();
                     } else {
                       OpenGDPRRequestSubmitPopup();
                     }
                   },
                   [popup] {
                     popup->Close();
                     // Checked before the first deletion popup, so that the player doesn't go
                     // through two confirmations only to fail without a connection.
                     if (DeviceInfo::HasInternet()) {
                       OpenGDPRDeleteRequestPopup();
                     } else {
                       ProblemPopups::ShowNoInternetPopup();
                     }
                   }});
  return popup;
}

Popup* PrivacyPopups::OpenGDPRRequestSubmitPopup() {
  auto* popup = Open<GDPRRequestDataSubmitPopup>("GDPR_CopyRequestSubmit");
  if (!popup) return nullptr;
  popup->OnError = OpenError;
  // Passing Sent makes the status popup show the new request without asking the back end for it.
  popup->OnSubmit = [] { OpenGDPRRequestStatusPopup(GDPRManager::GDPRPortabilityStatus_Sent); };
  return popup;
}

Popup* PrivacyPopups::OpenGDPRRequestStatusPopup(const std::string& overrideStatus) {
  auto* popup = Open<GDPRRequestDataStatusPopup>("GDPR_CopyRequestStatus");
  if (!popup) return nullptr;
  popup->OnError = OpenError;
  popup->OnGenerateRequest = [] { OpenGDPRRequestSubmitPopup(); };
  // OnStart reads this value to decide whether to ask the back end, so it must be stored before
  // OnStart runs.
  popup->Populate(overrideStatus);
  return popup;
}

Popup* PrivacyPopups::OpenGDPRDeleteRequestPopup() {
  auto* popup = Open<MultiActionPopup>("GDPR_DeleteDataRequest");
  if (!popup) return nullptr;
  popup->Populate({[popup] {
                     popup->Close();
                     OpenGDPRDeleteConfirmPopup();
                   },
                   [popup] { popup->Close(); }});
  return popup;
}

Popup* PrivacyPopups::OpenGDPRDeleteConfirmPopup() {
  auto* popup = Open<GDPRDeleteDataSubmitPopup>("GDPR_DeleteDataConfirm");
  if (!popup) return nullptr;
  popup->OnError = OpenError;
  // Used while the confirmation popup still exists; SubmitSelected has its own way to the same
  // goodbye popup for when it doesn't.
  popup->OnDelete = [] { OpenGDPRDeleteGoodbyePopup(); };
  return popup;
}

Popup* PrivacyPopups::OpenGDPRDeleteGoodbyePopup() {
  return Open<GDPRGoodbyePopup>("GDPR_DeleteDataGoodbye");
}
