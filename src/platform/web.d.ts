import 'react-native';

/** What only the browser's half of the library knows. */
declare module 'react-native' {
  interface ViewProps {
    inert?: boolean;
  }
  interface SwitchProps {
    activeThumbColor?: string;
  }
}
