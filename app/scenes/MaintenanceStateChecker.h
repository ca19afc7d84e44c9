#pragma once

#include "platform/core/Routine.h"

// Asks whether the service is open. Both give true where it is not, or can't be asked.
namespace App::MaintenanceStateChecker {

Platform::Routine<bool> Check();
// Tells the player of a maintenance or a lost line, and ends when he has closed that dialog.
Platform::Routine<bool> CheckWithDialog();

}
