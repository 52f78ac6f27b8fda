#include "features/social/inbox/UserMessageVO.h"

namespace game {

const rt::FieldList& UserMessageVO::fields() {
    static const rt::FieldList list{{"id", &UserMessageVO::id},
                                    {"sender", &UserMessageVO::sender},
                                    {"type", &UserMessageVO::type},
                                    {"giftId", &UserMessageVO::giftId},
                                    {"giftType", &UserMessageVO::giftType},
                                    {"body", &UserMessageVO::body},
                                    {"data", &UserMessageVO::data}};
    return list;
}

}  // namespace game
