/** Every feature folder registers its screens and handlers here. */
export {};
