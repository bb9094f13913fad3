#include "game/data/config/spec_info.h"

#include <algorithm>

#include "engine/device.h"
#include "game/resources/file_manager.h"
#include "game/resources/resource_manager_logic.h"

namespace Live {
namespace {
struct SpecInformation {
  std::string Spec;         // a DanceModeSpec in digits
  std::string Device, GPU;  // as the system names them; the table begins with what counts
  FIELDS(SpecInformation, Spec, Device, GPU)
};
struct SpecInformations {
  std::vector<SpecInformation> specinformation;
  FIELDS(SpecInformations, specinformation)
};
}  // namespace

GameConst::DanceModeSpec SpecInfo::GetSpec() {
  using enum GameConst::DanceModeSpec;
  const std::string path = LocalFileManager::GetFilePath("common/csv/3dresource/spec.json");
  const auto table = ResourceManagerLogic::GetJsonToClass<SpecInformations>(path);
  if (!table) return None;
  const auto& list = table->specinformation;
  const Device::Description device = Device::Describe();
  auto found = std::ranges::find(list, device.model, &SpecInformation::Device);
  if (found == list.end() && !device.graphics.empty())
    found = std::ranges::find(list, device.graphics, &SpecInformation::GPU);
  if (found == list.end()) return Low3D;
  if (found->Spec.size() == 1 && found->Spec >= "1" && found->Spec <= "6")
    return GameConst::DanceModeSpec(found->Spec[0] - '0');
  LogError("the table of devices has no spec for {0}: \"{1}\"", device.model, found->Spec);
  return Low3D;
}
}  // namespace Live
