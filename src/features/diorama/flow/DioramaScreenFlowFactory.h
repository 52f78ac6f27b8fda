#pragma once

#include "features/diorama/DioramaControllers.h"
#include "features/diorama/flow/DioramaScreenFlow.h"

namespace game {

// Lists the steps that run in the star form when the player comes home. The user type decides which tutorial
// is among them.
class DioramaScreenFlowFactory {
public:
    // `ofThePage` are the steps that work on the page's own parts.
    DioramaScreenFlowFactory(DioramaControllers controllers, DioramaScreenFlow::States ofThePage)
        : _controllers(std::move(controllers)), _ofThePage(std::move(ofThePage)),
          _userType(_controllers.tutorial->getUserType()) {}

    std::vector<std::string_view> getFlowConfig() const;
    DioramaScreenFlow::States getFlow() const;  // new steps, in the order of getFlowConfig()

private:
    DioramaControllers _controllers;
    DioramaScreenFlow::States _ofThePage;
    std::string _userType;
};

}  // namespace game
