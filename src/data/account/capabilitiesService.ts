import { isRecord } from '../../core/utils';
import { CAPABILITIES, type CapabilityTree } from './capabilities';

/** The defaults with the given values laid over them; keys that the defaults lack are left out. */
export const deepMerge = <T extends object>(defaults: T, given: unknown): T => {
  const values = isRecord(given) ? given : {};
  const merged = Object.entries(defaults).map(([key, value]) => [
    key,
    isRecord(value) ? deepMerge(value, values[key]) : key in values ? values[key] : value,
  ]);
  return Object.fromEntries(merged) as T;
};

/** Answers what the server can do to code that is no screen. */
export class CapabilitiesService {
  private capabilities: Partial<CapabilityTree> = CAPABILITIES;

  set(tree: Partial<CapabilityTree>) {
    this.capabilities = tree;
  }

  get() {
    return this.capabilities;
  }

  prepareCapabilities(given: unknown): CapabilityTree {
    return deepMerge(CAPABILITIES, given);
  }

  hasNumericLineThicknessCapability() {
    return this.capabilities.Whiteboards?.NumericLineThickness === true;
  }
}
