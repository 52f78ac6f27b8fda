# The packer, and the target `content`, which brings package/ up to date with content/.
add_custom_target(content ALL)
add_dependencies(everything content)
