import { createElement, Fragment, useRef, type Attributes, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { goBack } from '../data/view/navigation';
import { isAt, readRoute, ROUTES } from '../data/view/route';
import { useSelect } from '../store/hooks';
import { Shield } from '../ui/Layer';
import { NotAvailable } from '../ui/NotAvailable';
import { screenOf, type MapScreen, type ScreenProps } from '../ui/screens';
import { SpokenTitle } from '../ui/SpokenTitle';
import { TabBar } from './TabBar';
import { TABS } from './tabs';

type Properties = ScreenProps & { map: RefObject<MapScreen | null> };

/** The screen that a route below "/command/" names; only this one is mounted. */
const Child = ({ map, ...props }: Properties) => {
  const path = useSelect(({ route }) => readRoute(route).path) ?? ROUTES.command;
  const workspace = useSelect(({ activeGroups }) => activeGroups[0]);
  const jid = useSelect(({ activeWhiteBoard }) => activeWhiteBoard);

  if (path === ROUTES.command) return null;
  const Screen = screenOf(path);
  if (!Screen) return <NotAvailable />;
  const own: Record<string, Attributes & Record<string, unknown>> = {
    // Each workspace has a map of its own.
    [ROUTES.maps]: { key: workspace, ref: map },
    [ROUTES.imageWhiteboard]: { jid, onBack: goBack },
  };
  return (
    <Fragment key={path}>
      {createElement(Screen, { ...props, ...own[path] })}
      <Shield />
    </Fragment>
  );
};

/** The tabs show an icon in place of a title. */
const TabTitle = () => {
  const { t } = useTranslation();
  const label = useSelect(({ route }) => TABS.find((tab) => isAt(route, tab.route))?.label);
  return label && <SpokenTitle text={t(label)} />;
};

/** The main screen: its tab bar lies over the top of whatever it shows. */
export const Command = (props: ScreenProps) => {
  const map = useRef<MapScreen>(null);
  return (
    <View style={styles.screen}>
      <TabTitle />
      <Child map={map} {...props} />
      <TabBar map={map} {...props} />
    </View>
  );
};

const styles = StyleSheet.create({ screen: { flex: 1 } });
