#pragma once

#include "engine/widgets/RecyclingList.h"
#include "presentation/views/FacebookProfileImage.h"
#include "ui/popups/social/SocialLoginPopup.h"

/// A person of this device, who returns to their game with a tap.
class KnownPersonCell : public ListCell {
 public:
  static constexpr const char* ClassName = "KnownPersonCell";
  Handle<Button> ChooseButton;
  Handle<Label> Name;
  Handle<FacebookProfileImage> Picture;

  void Describe(Fields& fields) override;
};

/// The login window without a server, where a name is enough to return to a game.
class DeviceLoginPopup : public SocialLoginPopup, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "DeviceLoginPopup";

  Handle<RecyclingList> People;
  std::shared_ptr<ObjectTemplate> Person;
  /// Shown in place of the tabs until there are known people.
  Handle<EngineObject> Caption;

  void Describe(Fields& fields) override;
  void OnStart() override;

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(_people.size()); }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(Person); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 private:
  std::vector<SocialPerson> _people;
};
