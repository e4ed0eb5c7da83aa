/*
 * Lists the people known on this device, so that choosing one finishes the login with that
 * person's name. OnStart takes the list once and then feeds it to the recycling list through
 * GetCellView.
 */
#include "ui/popups/social/DeviceLoginPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"

void KnownPersonCell::Describe(Fields& fields) {
  fields("ChooseButton", ChooseButton, FieldRule::Required);
  fields("Name", Name, FieldRule::Required);
  fields("Picture", Picture, FieldRule::Required);
}

void DeviceLoginPopup::Describe(Fields& fields) {
  SocialLoginPopup::Describe(fields);
  fields("People", People, FieldRule::Required);
  fields("Person", Person, FieldRule::Required);
  fields("Caption", Caption, FieldRule::Required);
}

void DeviceLoginPopup::OnStart() {
  SocialLoginPopup::OnStart();
  // Without a network the list stays empty, and the popup behaves as on first use: caption instead
  // of tabs.
  if (const auto* network = Services::Get<SocialNetwork>()) _people = network->KnownPeople();
  const bool isFirst = _people.empty();
  Caption->SetActive(isFirst);
  for (const auto& tab : {NewTab, KnownTab}) tab->Object().SetActive(!isFirst);
  Choose(isFirst);
  People->SetSource(this);
  People->ReloadData();
}

ListCell* DeviceLoginPopup::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* cell = list.TakeCell<KnownPersonCell>(Person);
  if (!cell) return nullptr;
  const SocialPerson& person = _people[static_cast<size_t>(dataIndex)];
  cell->Name->Text = TextLayout::Escape(person.Name);
  cell->Picture->Populate(person.Id, "");
  // Takes a copy of the name, because the cell may show someone else after scrolling.
  OnAnswer(cell->ChooseButton, [this, name = person.Name] { Finish({.Name = name}); });
  return cell;
}
