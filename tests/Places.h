// Where the build has put what tests need. In a file of its own, so that the tests compile alike in every folder.
#pragma once

#include <string>

const std::string& sampleFolder(); // what the client sees as its package
const std::string& downloadFolder(); // what the local server gives out
const std::string& clientProgram();
