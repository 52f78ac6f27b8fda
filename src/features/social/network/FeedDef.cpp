#include "features/social/network/FeedDef.h"

namespace game {

const rt::FieldList& FeedDef::fields() {
    static const rt::FieldList list{
        {"id", &FeedDef::id},         {"type", &FeedDef::type},       {"picture", &FeedDef::picture},
        {"name", &FeedDef::name},     {"caption", &FeedDef::caption}, {"description", &FeedDef::description},
        {"action", &FeedDef::action}, {"link", &FeedDef::link},       {"targeted", &FeedDef::targeted}};
    return list;
}

}  // namespace game
