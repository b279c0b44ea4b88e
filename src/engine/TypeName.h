#pragma once

#include <string>
#include <typeinfo>

std::string TypeName(const std::type_info& type);  // as it is written in the code

template <class T>
std::string TypeName() {
  return TypeName(typeid(T));
}
