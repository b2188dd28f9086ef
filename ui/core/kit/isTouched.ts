/** Whether the device is used with fingers, without a mouse: it has no right click and no Alt key. */
export const isTouched = () => matchMedia('(pointer: coarse)').matches;
