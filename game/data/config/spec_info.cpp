#include "game/data/config/spec_info.h"

#include <algorithm>

#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
namespace {
struct SpecInformation {
  std::string Spec;         // a DanceModeSpec in digits
  std::string Device, GPU;  // as the system names them; of a graphics processor also the beginning, for a whole family
  FIELDS(SpecInformation, Spec, Device, GPU)
};
struct SpecInformations {
  std::vector<SpecInformation> specinformation;
  FIELDS(SpecInformations, specinformation)
};
}  // namespace

GameConst::DanceModeSpec SpecInfo::GetSpec(const Device::Description& device) {
  using enum GameConst::DanceModeSpec;
  Exist = ExistType::NoExist;
  const std::string path = LocalFileManager::GetFilePath(assetKey);
  const auto table = ResourceManagerLogic::GetJsonToClass<SpecInformations>(path);
  if (!table) return None;
  const auto& list = table->specinformation;
  auto found = device.model.empty() ? list.end() : std::ranges::find(list, device.model, &SpecInformation::Device);
  if (found == list.end()) {
    size_t longest = 0;
    for (auto one = list.begin(); one != list.end(); ++one)
      if (one->GPU.size() > longest && device.graphics.starts_with(one->GPU)) longest = (found = one)->GPU.size();
  }
  if (found == list.end()) return Low3D;
  Exist = ExistType::Exist;
  if (found->Spec.size() == 1 && found->Spec >= "1" && found->Spec <= "6")
    return GameConst::DanceModeSpec(found->Spec[0] - '0');
  LogError("the table of devices has no spec for {0}: \"{1}\"", device.model, found->Spec);
  return Low3D;
}
}  // namespace Live
