import { createElement, type ComponentProps, type ComponentType } from 'react';
import { overlayOf, type Overlays } from '../ui/screens';

type Properties<Name extends keyof Overlays> = { name: Name } & ComponentProps<Overlays[Name]>;

/** What a feature folder has registered under this name, or nothing. */
export const Overlay = <Name extends keyof Overlays>({ name, ...properties }: Properties<Name>) => {
  const overlay = overlayOf(name) as ComponentType<object> | undefined;
  return overlay ? createElement(overlay, properties) : null;
};
