/*
 * Searches the quest map rows for a node by quest id, for a node kind by its text and for a symbol
 * by its type.
 */
#include "data/masterdata/QuestMaps.h"

#include <strings.h>

#include "platform/core/Log.h"

namespace Data {

using namespace Platform;

const QuestMapLayoutTable::QuestMapLayoutNode* QuestMapLayoutTable::QuestMapLayout::FindNode(
    int32_t masterQuestId) const {
    // Groups are searched in stored order, so the first node wins if two groups hold the same
    // quest id.
    for (const QuestMapLayoutGroup& group : Groups) {
        if (const auto* node = FirstWith(group.Nodes, &QuestMapLayoutNode::QuestId, masterQuestId))
            return node;
    }
    return nullptr;
}

QuestMapLayoutTable::NodeKind QuestMapLayoutTable::ChangeStringToNodeKind(std::string_view nodeKindString) {
    if (nodeKindString.empty()) return NoSetting;
    // strcasecmp needs a terminated string, which a string_view does not promise, hence the copy.
    const std::string name(nodeKindString);
    for (const EnumMember& member : MembersOf(NodeKind())) {
        if (strcasecmp(member.Name, name.c_str()) == 0) return NodeKind(member.Value);
    }
    return InvalidNodeKind;
}

int32_t QuestMapIconSymbolTable::FindOverrideSymbolId(SymbolType type) const {
    const auto* const found = FirstWith(items, &QuestMapIconSymbol::SymbolType, type);
    if (found) return found->ID;
    Log::Error("SymbolType " + NameOf(type) +
               "のアイコンをIconSymbolテーブルから探しましたが見つかりませんでした。"
               "該当アイコンにタイプ設定をお願いします");
    return -1;
}

}
