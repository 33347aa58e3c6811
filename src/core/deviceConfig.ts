import { UtilsModule } from '../platform/utils';

/** The few values that outlive every account: server list, last user, language. */
export const Config = {
  get: (key: string) => UtilsModule.getConfig(key),
  set: (key: string, value: string) => UtilsModule.saveConfig(key, value),
};
