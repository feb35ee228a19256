/*
 * Binds the columns of the item table to RoomItem and finds the picture for an item. The
 * constructor reads the rows once through these columns, and the lookups only search them. A
 * lookup by id leads to a RoomItem, which then chooses between a picture of the room and one of
 * the lobby.
 */
#include "module/kelpora/script/data/TableItem.h"

#include "engine/draw/Picture.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<RoomItem>& columns<RoomItem>() {
  static const Columns<RoomItem> all{{"id", &RoomItem::id},
                                     {"name", &RoomItem::name},
                                     {"description", &RoomItem::description},
                                     {"icon", &RoomItem::icon},
                                     {"torpedoAnim", &RoomItem::torpedoAnim},
                                     {"beam", &RoomItem::superWeaponAnimation},
                                     {"heap", &RoomItem::heap},
                                     {"counter", &RoomItem::targetX},
                                     {"toGun", &RoomItem::alwaysFliesToGun},
                                     {"redModule", &RoomItem::redDotModule},
                                     {"ownOnly", &RoomItem::isVisibleToWinnerOnly},
                                     {"isPushed", &RoomItem::isTotalSentSeparately}};
  return all;
}

std::string RoomItem::picture() const {
  // An icon is a path below game/, used as it is. With id 12 and no icon, the path is
  // "game/items/12.png".
  const std::string path = "game/" + (icon.empty() ? "items/" + std::to_string(id) + ".png" : icon);
  // The lobby is asked only if the room doesn't have the picture. If the lobby has no path for it
  // either, the room's path is returned all the same.
  const std::string lobbyPicture = pictures().has(path) ? "" : itemIconPath(id);
  return lobbyPicture.empty() ? path : lobbyPicture;
}

TableItem::TableItem() : records_(readRows<RoomItem>("items")) {}

const RoomItem* TableItem::getRecordById(int id) const {
  return findRow(records_, &RoomItem::id, id);
}

std::string TableItem::picture(int id) const {
  const RoomItem* item = getRecordById(id);
  return item ? item->picture() : "game/items/icon_diamond.png";
}
