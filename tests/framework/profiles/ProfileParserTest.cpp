/*
 * Tests the JSON form of objects that list their members in Describe, including lists whose
 * elements choose their class by ClassId. The small classes in this file supply such members, and
 * converters map each id to a class. The first tests read and write profiles, with texts that are
 * tolerated and texts that are rejected, and save a profile only after a change. The later ones
 * copy, compare and merge records.
 */
#include <gtest/gtest.h>

#include "framework/profiles/ProfileParser.h"

#include "framework/profiles/Dto.h"
#include "framework/profiles/DtoJsonConverter.h"
#include "framework/profiles/ExtendableProfile.h"
#include "framework/profiles/Helper.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/profiles/MergeUtils.h"

namespace {

class Shape : public ExtendableProfile {
 public:
  Shape() { AppendId("shape"); }
  virtual double Area() const = 0;
};

class Circle : public Shape {
 public:
  // Has to equal the id that the constructors build: Shape appends "shape", then Circle appends
  // "circle", which gives "shape_circle".
  static constexpr const char* CLASS_ID = "shape_circle";
  float Radius = 0.1f;
  std::optional<std::string> Label;
  std::shared_ptr<SaveVersion> Origin;

  Circle() { AppendId("circle"); }
  double Area() const override { return 3 * Radius * Radius; }
  void Describe(Fields& fields) override {
    // Called first so that ClassId is written ahead of the circle's own members.
    Shape::Describe(fields);
    fields("Radius", Radius);
    fields("Label", Label);
    // OmitNone leaves the member out while it is null, whereas an empty Label is exported as null.
    fields("Origin", Origin, FieldRule::OmitNone);
  }
};

class DrawingProfile : public ExtendableProfile {
 public:
  SaveVersion Version;
  std::vector<std::shared_ptr<Shape>> Shapes;
  OrderedMap<std::string, AnyValue> Notes;
  int64_t Big = 0;

  // Gives the base class access to the version, whose FileNumber the saving test finds at 2 after
  // two writes.
  SaveVersion* GetVersion() override { return &Version; }
  void Describe(Fields& fields) override {
    ExtendableProfile::Describe(fields);
    fields("Version", Version);
    fields("Shapes", Shapes);
    fields("Notes", Notes);
    fields("Big", Big);
  }
};

// Shape is abstract, so a list of shapes can only be read with a converter that knows the concrete
// classes.
ConverterList ShapeConverters() {
  auto shapes = std::make_shared<ClassIdJsonConverter<Shape>>();
  shapes->AddClassIdConverter<Circle>();
  return {shapes};
}

}  // namespace

TEST(ProfileParser, ReadsMixedClassesAndWritesThemBackUnchanged) {
  // 9007199254740993 is 2^53 + 1, which a double can't hold, so it must be read as an integer.
  // Likewise 2.0 has to keep its fraction and 1 must not gain one.
  const std::string text =
      R"({"ClassId":"d","Version":{"FileNumber":3},"Shapes":[{"ClassId":"shape_circle","Radius":0.3,"Label":null},null],)"
      R"("Notes":{"a":[1,2.0,"\u00e9\n",true,null],"b":{}},"Big":9007199254740993})";
  auto drawing = ProfileParser::ImportProfile<DrawingProfile>(text, ShapeConverters());
  ASSERT_TRUE(drawing);
  EXPECT_EQ(std::dynamic_pointer_cast<Circle>(drawing->Shapes[0])->Radius, 0.3f);
  const std::string written = ProfileParser::ExportProfile(*drawing, true);
  EXPECT_EQ(written,
            R"({"ClassId":"d","Version":{"FileNumber":3},"Shapes":[{"ClassId":"shape_circle","Radius":0.3,)"
            R"("Label":null},null],"Notes":{"a":[1,2.0,"é\n",true,null],"b":{}},"Big":9007199254740993})");
  // The second argument selects compact text; without it the output may differ only in whitespace.
  EXPECT_EQ(Helper::RemoveWhitespace(ProfileParser::ExportProfile(*drawing, false)), written);
  // SerializeObject leaves out the empty Label that ExportProfile wrote as null above.
  EXPECT_EQ(JsonHelper::SerializeObject(Circle()), R"({"ClassId":"shape_circle","Radius":0.1})");
}

TEST(ProfileParser, MatchesKeysIgnoringCaseAndSkipsUnknownClasses) {
  auto drawing = ProfileParser::ImportProfile<DrawingProfile>(
      R"({"classid":"x","BIG":7,"Unknown":[{}],"Shapes":[{"ClassId":"shape_star"},{"ClassId":"shape_circle"}]})",
      ShapeConverters());
  ASSERT_TRUE(drawing);
  EXPECT_EQ(drawing->ClassId, "x");
  EXPECT_EQ(drawing->Big, 7);
  ASSERT_EQ(drawing->Shapes.size(), 2u);
  // An unknown class leaves a null in its place, so the elements after it keep their positions.
  EXPECT_FALSE(drawing->Shapes[0]);
  EXPECT_TRUE(drawing->Shapes[1]);
}

TEST(ProfileParser, BrokenTextsGiveNothing) {
  // Parsing 100000 nested arrays by plain recursion could exhaust the stack, so such depth has to
  // be refused.
  const std::string deep = R"({"Notes":{"a":)" + std::string(100000, '[') + std::string(100000, ']') + "}}";
  // Besides broken syntax and wrong kinds, 1e30 is too large for 64 bits and 3000000000 for a
  // signed 32-bit number. The last literal contains zero bytes, so its length of 6 is given
  // explicitly.
  for (const std::string& text :
       {std::string(), std::string("[]"), std::string("7"), std::string(R"({"Big":1)"),
        std::string(R"({"Big":1}})"), std::string(R"({"Big":"1"})"), std::string(R"({"Version":[]})"),
        std::string(R"({"Shapes":{}})"), std::string(R"({"Big":1e30})"),
        std::string(R"({"Version":{"FileNumber":3000000000}})"), std::string(R"({"Shapes":[[]]})"),
        std::string("{\"ClassId\":\"\xff\xfe\"}"), std::string("{\0\"\0a\0", 6), deep}) {
    EXPECT_FALSE(ProfileParser::ImportProfile<DrawingProfile>(text, ShapeConverters()))
        << text.substr(0, 100);
  }
}

TEST(ExtendableProfile, SavesOnlyWhatChanged) {
  DrawingProfile drawing;
  std::vector<std::string> saved;
  const auto save = [&](const std::string& text) { saved.push_back(text); };
  EXPECT_TRUE(drawing.Save(save, true));
  // The first save changed the version, yet that alone must not count as a change, or every call
  // would write again.
  EXPECT_FALSE(drawing.Save(save, true));
  drawing.Notes["with space"] = "a  b";
  EXPECT_TRUE(drawing.Save(save, true));
  EXPECT_FALSE(drawing.Save(save, true));
  ASSERT_EQ(saved.size(), 2u);
  EXPECT_EQ(ProfileParser::ImportProfile<DrawingProfile>(saved[1])->Version.FileNumber, 2);
}

namespace {

// Takes over the base's constructors, through which a derived record passes its class id.
class Progress : public ExtendableDto<Progress> {
 public:
  using ExtendableDto::ExtendableDto;
};

class Stars : public CopiedByValue<Stars, Progress> {
 public:
  int32_t Count = 0;
  Stars() : CopiedByValue("Stars") {}
  void Describe(Fields& fields) override {
    Progress::Describe(fields);
    fields("Count", Count);
  }
  // Stores the result in this object. The casts are unchecked, so all three arguments have to be
  // Stars.
  void Merge(const Progress& local, const Progress& cache, const Progress& remote) override {
    const auto count = [](const Progress& one) { return static_cast<const Stars&>(one).Count; };
    Count = MergeUtils::MergeInt(count(local), count(cache), count(remote));
  }
};

}  // namespace

TEST(Dto, IsReadCopiedComparedAndMerged) {
  auto converter = std::make_shared<DtoJsonConverter<Progress>>();
  converter->AddClassIdConverter<Stars>();
  auto list = JsonHelper::DeserializeObject<std::vector<std::shared_ptr<Progress>>>(
      R"([{"ClassId":"Stars","Count":5},{"ClassId":"Moons"}])", converter);
  ASSERT_TRUE(list);
  const auto stars = (*list)[0];
  EXPECT_FALSE((*list)[1]);
  const auto copy = stars->Copy();
  EXPECT_TRUE(copy->IsEqual(stars.get()));
  // Make gives a new object with a Count of 0, not a copy with 5.
  EXPECT_FALSE(stars->Make()->IsEqual(stars.get()));

  Stars cache, remote;
  cache.Count = 3;
  remote.Count = 4;
  // Local went from 3 to 5, and this gain of 2 is added to the remote 4, which gives 6.
  copy->Merge(*stars, cache, remote);
  EXPECT_EQ(std::static_pointer_cast<Stars>(copy)->Count, 6);
}

TEST(Dto, CopiesWhatItHoldsByPointerAndComparesMapsInAnyOrder) {
  class Sky : public PlayerRecord<Sky> {
   public:
    OrderedMap<std::string, std::vector<std::shared_ptr<Progress>>> Parts;
    void Describe(Fields& fields) override { fields("Parts", Parts); }
  };
  const auto stars = [](int count) {
    auto stars = std::make_shared<Stars>();
    stars->Count = count;
    return stars;
  };
  Sky sky;
  // Kept so that the test can change the original's element later and see whether the copy shares
  // it.
  const auto changing = stars(1);
  // Includes a null pointer, which copying and comparing have to get past.
  sky.Parts = {{"north", {changing, nullptr}}, {"south", {stars(2)}}};
  const auto copy = sky.Copy();
  EXPECT_TRUE(copy->IsEqual(&sky));
  changing->Count = 3;
  // The original now holds 3 and the copy still 1, so the copy owns its elements.
  EXPECT_FALSE(copy->IsEqual(&sky));

  Sky other;
  // The same keys in another order are equal, and the elements are compared by content, since
  // these are different objects.
  other.Parts = {{"south", {stars(2)}}, {"north", {stars(3), nullptr}}};
  EXPECT_TRUE(other.IsEqual(&sky));
  // Here the lists have swapped keys, so matching the lists without looking at their keys would be
  // wrong.
  other.Parts = {{"south", {stars(3), nullptr}}, {"north", {stars(2)}}};
  EXPECT_FALSE(other.IsEqual(&sky));
}

TEST(MergeUtils, KeepsTheSideThatChanged) {
  using Text = std::optional<std::string>;
  // The order is local, cache, remote. An unchanged local value gives way to the remote 2; if both
  // sides changed, as in the next line, local wins with 3.
  EXPECT_EQ(MergeUtils::MergeValue(1, 1, 2), 2);
  EXPECT_EQ(MergeUtils::MergeValue(3, 1, 2), 3);
  // An empty side doesn't erase the other one: the missing remote text leaves "a", and the missing
  // local text below takes "b".
  EXPECT_EQ(MergeUtils::MergeValue<Text>("a", "a", {}), "a");
  EXPECT_EQ(MergeUtils::MergeValue<Text>({}, "a", "b"), "b");
  EXPECT_EQ(MergeUtils::MergeValue<std::string>("a", "a", ""), "a") << "a member that the server lacks";
  // The local change of -10 would turn the remote 2 into -8, so the result stops at 0.
  EXPECT_EQ(MergeUtils::MergeInt(0, 10, 2), 0);
}
