/*
 * Follows the base pointers of a described type up to the one without a base, and takes the depth
 * from the length of that chain.
 */
#pragma once

#include <vector>

#include "engine/Describe.h"

class TypesExtension {
 public:
  static std::vector<const Type*> TypeHierarchy(const Type& type) {  // itself first, Object last
    std::vector<const Type*> hierarchy;
    for (const Type* part = &type; part; part = part->base) hierarchy.push_back(part);
    return hierarchy;
  }
  static int GetDepthOfInheritance(const Type& type) {  // that of Object is 1
    return static_cast<int>(TypeHierarchy(type).size());
  }
};
