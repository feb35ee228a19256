/*
 * Checks the permission, builds a path from the album folder, the prefix and the server time, and
 * starts the screenshot. The album is told about the file only after it was saved.
 */
#include "module/game/others/snap.h"

#include "engine/scene/Director.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/util/VQInterface.h"

std::string snapImage(std::string_view fileNamePrefix) {
  constexpr const char* kStoragePermission = "android.permission.WRITE_EXTERNAL_STORAGE";
  if (!vqInterface().call("checkPermission", {{"name", kStoragePermission}}).toBool()) {
    newTip("请打开存储权限");
    return {};
  }
  const std::string albumFolder = vqInterface().call("getDcimPath").toText();
  if (albumFolder.empty()) return {};
  const std::string path = albumFolder + "/" + std::string(fileNamePrefix) +
                           std::to_string(VQTimeUtil::getCurrentServerTime()) + ".png";
  // The callback runs after this function has returned, so it needs its own copy of the path.
  director().saveScreenshot(path, [path](bool isSaved) {
    if (isSaved) vqInterface().call("updateDcimFile", {{"path", path}});
  });
  return path;
}
