/** A browser has no second engine for animations. */
export const nativeDriver: boolean = false;
