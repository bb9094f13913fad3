// Single members of what screens have prepared, by their names.
#include "engine/machine.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/screen_data.h"

namespace Live {
namespace {
struct Property {
  std::string_view name;
  std::function<Value()> get;
  std::function<bool(const Value&)> set;  // none: it can only be read
  const Type* type;
};
}  // namespace

// A member that may be missing has the type of what it contains.
template <class T> static Property PropertyOf(std::string_view name, T& member) {
  return {name, [&] { return Value(member); }, [&](const Value& value) { return value.ConvertTo(&member, typeOf<T>); },
          &typeOf<T>};
}
template <class T> static Property PropertyOf(std::string_view name, std::optional<T>& member) {
  return {name, [&] { return member ? Value(*member) : Value(); },
          [&](const Value& value) { return member = value.As<T>(), true; }, &typeOf<T>};
}
template <class T> static Property ReadOnly(std::string_view name, T& member) {
  Property property = PropertyOf(name, member);
  property.set = nullptr;
  return property;
}

static std::vector<Property> Preparation() {
  BasicInGamePrepareData& its = Session<BasicInGamePrepareData>();
  return {ReadOnly("SelectedMusicData", its.SelectedMusicData),
          ReadOnly("SelectedLivePlayOption", its.SelectedLivePlayOption),
          ReadOnly("UnitData", its.UnitData),
          PropertyOf("GuestData", its.GuestData),
          PropertyOf("LivePlayId", its.LivePlayId),
          PropertyOf("MusicId", its.MusicId),
          PropertyOf("StageId", its.StageId),
          PropertyOf("MusicDifficulty", its.MusicDifficulty),
          PropertyOf("MusicAttribute", its.MusicAttribute),
          PropertyOf("Difficulty", its.Difficulty),
          PropertyOf("StageType", its.StageType),
          PropertyOf("CostRate", its.CostRate),
          PropertyOf("EventId", its.EventId),
          PropertyOf("EventState", its.EventState)};
}
static std::vector<Property> Members() { return {PropertyOf("SelectedTeamId", Session<MemberData>().SelectedTeamId)}; }

static void Get(const std::vector<Property>& properties, const std::string& name, const AnyVariable& into) {
  for (const Property& property : properties) {
    if (property.name != name) continue;
    const Value value = property.get();
    if (!value.IsNone() && ((*into).IsNone() || (*into).GetType() == value.GetType())) into = value;
  }
}
// Documents write a value of an enumeration as its name.
static void Set(const std::vector<Property>& properties, const std::string& name, const Value& value) {
  for (const Property& property : properties) {
    if (property.name != name || !property.set) continue;
    const bool isName = property.type->names && value.SameType("");
    if ((value.GetType() != property.type && !isName) || !property.set(value))
      LogWarning("{0} does not take this value", name);
  }
}

// Reads a member of what is prepared for the next live. A variable of another type stays as it is.
ACTION(DataManager_InGamePrepareData_Get, const std::string& propertyName, AnyVariable getValue) {
  Get(Preparation(), propertyName, getValue);
}
// Changes such a member. A value of another type changes nothing.
ACTION(DataManager_InGamePrepareData_Set, const std::string& propertyName, AnyValue setValue) {
  Set(Preparation(), propertyName, *setValue);
}
// The one property is SelectedTeamId.
ACTION(DataManager_MemberData_Get, const std::string& propertyName, AnyVariable getValue) {
  Get(Members(), propertyName, getValue);
}
ACTION(DataManager_MemberData_Set, const std::string& propertyName, AnyValue setValue) {
  Set(Members(), propertyName, *setValue);
}
}  // namespace Live
