import { createElement, memo } from 'react';
import { Text, View } from 'react-native';
import { screenOf, type ScreenProps } from '../app/screens';
import { useSelect } from '../app/store/hooks';
import { absMiddle, font, fontColor, textBaseSize } from '../ui/styles';

/** Stands where no folder has registered a screen. */
const Placeholder = ({ route }: { route: string }) => (
  <View style={absMiddle}>
    <Text style={{ color: fontColor.SECONDARY, fontFamily: font.REGULAR, fontSize: textBaseSize }}>{route}</Text>
  </View>
);

/** Shows its screen while the current route begins with `route`. */
export const Route = memo(({ route, ...props }: ScreenProps & { route: string }) => {
  const shown = useSelect((state) => state.route.startsWith(route));
  if (!shown) return null;
  const Screen = screenOf(route);
  return Screen ? createElement(Screen, props) : <Placeholder route={route} />;
});
Route.displayName = 'Route';
