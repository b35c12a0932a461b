#include "app/program.h"

int main(int count, char** arguments) { return game::RunProgram(count, arguments); }
