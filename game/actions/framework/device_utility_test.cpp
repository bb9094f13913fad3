/*
 * Exercises the device helpers inside the running engine: values that need no setup, then touches,
 * then saved pictures. Input and drawing take effect as frames pass, so the later tests put
 * something in, step or draw, and only then read the result. The photo test points the home folder
 * into its test folder, so that its pictures land there.
 */
#include "game/actions/framework/device_utility.h"

#include <thread>

#include "engine/files.h"
#include "engine/platform/input.h"
#include "game/framework/device/permission_manager.h"
#include "game/framework/device/photo_storage.h"
#include "testing/folder.h"
#include "testing/picture.h"

namespace VX::Common {
namespace {
using namespace HXBase::Utility;

TEST(DeviceUtility, DescribesTheDevice) {
  EXPECT_EQ(DeviceUtility::Uuid().size(), 32u);
  EXPECT_NE(DeviceUtility::Uuid(), DeviceUtility::Uuid());
  EXPECT_GT(std::stoi(DeviceUtility::OsVersion()), 0);
  EXPECT_TRUE(DeviceUtility::GetDeviceInfoToJson().starts_with(R"({"OS":"Android","deviceModel":")"));
  EXPECT_NE(DeviceUtility::GetIpAddress(), "");
  EXPECT_TRUE(std::isnan(ScreenUtility::BaseAspectRate()));
  ClipboardPlugin::SetClipboardText("花");
  EXPECT_EQ(ClipboardPlugin::GetClipboardText(), "花");
  int permitted = 0;
  PermissionManager::Instance()->RequestPermission(
      "camera", [&] { ++permitted; }, nullptr);
  EXPECT_EQ(permitted, 1);
}

TEST(InputUtility, FollowsTheFirstFinger) {
  // Without a finger the result is 99, the number that the touch action calls None.
  EXPECT_EQ(InputUtility::GetTouch(), 99);
  EXPECT_EQ(InputUtility::GetTouchPosition(), vec3(0));
  Input::Put({.position = {3, 4}});
  World::Step();
  // A finger gives 0 in the first frame that sees it and 2 in the next if it rests, which are
  // Began and Stationary in the same numbering.
  EXPECT_EQ(InputUtility::GetTouch(), 0);
  EXPECT_EQ(InputUtility::GetTouchPosition(), vec3(3, 4, 0));
  World::Step();
  EXPECT_EQ(InputUtility::GetTouch(), 2);
}

using PhotoStorageTest = PictureTest;
TEST_F(PhotoStorageTest, PutsTheScreenAmongThePictures) {
  const TestFolder folder;
  setenv("HOME", (folder.path + "home").c_str(), 1);
  std::vector<PhotoStorage::Result> told;
  const auto tell = [&](PhotoStorage::Result result) { told.push_back(result); };
  EXPECT_EQ(DeviceUtility::GetDeviceInfoToJson().find(R"("graphicsDeviceName":"")"), std::string::npos);
  const Ref<PhotoStorage> photos = PhotoStorage::Instance();
  const std::string first = photos->Save(scene, tell, 1000), second = photos->Save(scene, tell, 1000);
  // Cancelling drops only the report. The second picture is still written, so one Success but two
  // files are expected.
  photos->CancelCallback(second);
  const auto saved = [&] { return Files::List(folder.path + "home/Pictures").size(); };
  // Saving ends in a later frame, so this draws until the report and both files are there, for at
  // most 1000 rounds.
  for (int i = 0; i < 1000 && (told.empty() || saved() < 2);
       ++i, std::this_thread::sleep_for(std::chrono::milliseconds(5)))
    Draw();
  EXPECT_EQ(told, std::vector{PhotoStorage::Result::Success});
  EXPECT_TRUE(Files::Read(folder.path + "home/Pictures/" + first + ".png").value_or("").starts_with("\x89PNG"));
  EXPECT_EQ(saved(), 2u);

  photos->Save(scene, tell, 0.5f);  // nothing is drawn any more
  const double start = Now.time;
  while (told.size() < 2 && Now.time < start + 5) World::Step();
  EXPECT_EQ(told.back(), PhotoStorage::Result::Failure);
  EXPECT_NEAR(Now.time, start + 0.5, 0.1);
  PhotoStorage::RemoveInstance();
  EXPECT_FALSE(Files::Exists(PhotoStorage::SaveDir()));
}
}  // namespace
}  // namespace VX::Common
