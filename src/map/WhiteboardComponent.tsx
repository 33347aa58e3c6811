import { useEffect, useEffectEvent, useImperativeHandle, useState, type ReactNode, type Ref } from 'react';
import { View } from 'react-native';
import { hasConnection } from '../data/account/slices';
import type { PresentationConfig } from '../data/drawings/mapPresentation';
import { missingDrawings } from '../data/drawings/openPage';
import { getCachedWhiteboard, getImage } from '../data/files/imageCache';
import { untilAnswered } from '../net/question';
import { state } from '../store/access';
import { useSelect } from '../store/hooks';
import { Progress } from '../ui/Progress';
import { cover } from '../ui/styles';
import { pageGlobals } from './globals';
import { DrawingsChip, MapChipRow } from './MapChipRow';
import { pageCall } from './pages';
import { SurfacePage } from './SurfacePage';
import { usePageLink, type PageEvents } from './usePageLink';

/** An image shows drawings as they are, whatever the map does. */
const PRESENTATION: PresentationConfig = {
  annotation: {
    classic: true,
    iconSize: 26,
    labelSize: 10,
    labelDeclutterThreshold: 32,
    labelThreshold: 70,
    opacity: 100,
    opacityThreshold: 9,
  },
  external: {
    classic: true,
    iconSize: 26,
    labelSize: 16,
    labelDeclutterThreshold: 10,
    labelThreshold: 70,
    opacity: 150,
    opacityThreshold: 9,
    clusterThreshold: 150,
    orientationSize: 20,
    orientationThreshold: 41,
    simplifiedThreshold: 98,
  },
  file: {
    classic: true,
    iconSize: 28,
    labelSize: 14,
    labelDeclutterThreshold: 82,
    labelThreshold: 82,
    opacity: 190,
    opacityThreshold: 45,
    clusterThreshold: 355,
  },
  user: {
    classic: true,
    iconSize: 30,
    labelSize: 17,
    labelDeclutterThreshold: 39,
    labelThreshold: 148,
    opacity: 200,
    opacityThreshold: 10,
    clusterThreshold: 1315,
    simplifiedThreshold: 211,
    iconColor: 'STATUS',
    haloColor: 'DEPT',
  },
};

/** What the phone has kept is there without a connection, too. */
const pictureOf = async (jid: string) => (await getImage(jid)) ?? getCachedWhiteboard(jid);

export type WhiteboardHandle = { injectScript: (script: string) => void; addIconData: (icons: Record<string, string>) => void };

type Properties = {
  ref?: Ref<WhiteboardHandle>;
  jid: string;
  callBack: PageEvents;
  /** Lies over the image, and below what is said of it. */
  children?: ReactNode;
};
type Outcome = 'shown' | 'refused';

const ImagePage = ({ ref, jid, callBack, onOutcome }: Omit<Properties, 'children'> & { onOutcome: (outcome: Outcome) => void }) => {
  // Nobody walks on an image, but the rest of the app goes on showing who is where.
  const wanted = useSelect(
    ({ activeGroups: [workspace] }) => workspace && JSON.stringify({ presence: [workspace], location: [workspace] }),
  );
  const { page, run, receive, addIconData } = usePageLink({ board: jid }, wanted, callBack);

  const tell = useEffectEvent(onOutcome);
  const [isThere, setIsThere] = useState(false);
  // Where the picture lies may be known only from a later answer.
  const isKnown = useSelect(({ whiteboards }) => !!whiteboards[jid]?.imageUrl);
  useEffect(() => {
    if (!isThere) return undefined;
    let isShown = true;
    // One lost request must not leave the picture black.
    untilAnswered(
      () => pictureOf(jid),
      () => isShown,
    ).then(
      (image) => {
        if (!isShown) return;
        run(pageCall('setImageData', image));
        tell('shown');
      },
      () => isShown && tell('refused'),
    );
    return () => {
      isShown = false;
    };
  }, [isThere, isKnown, jid, run]);

  const onMessage = (text: string) => {
    const message = receive(text);
    if (message?.type === 'loaded') callBack('loaded');
    if (message?.type === 'coords') callBack('handleCoordinates', message.coords);
  };
  useImperativeHandle(ref, () => ({ injectScript: run, addIconData }));

  const globals = () => {
    const now = state();
    const { showLabels = true } = now.whiteboards[jid] ?? {};
    return { ...pageGlobals(now, now.whiteboardViews[jid] ?? {}, PRESENTATION), showLabels };
  };
  return <SurfacePage ref={page} name="whiteboard" globals={globals} onLoad={() => setIsThere(true)} onMessage={onMessage} />;
};

const BELOW_TITLE = { top: 54 };

/** An image with what people have drawn on it. */
export const WhiteboardComponent = ({ jid, children, ...page }: Properties) => {
  const [tries, setTries] = useState(0);
  // Another image needs a page of its own.
  const key = `${jid} ${tries}`;
  const [last, setLast] = useState<[key: string, outcome: Outcome]>();
  const outcome = last?.[0] === key ? last[1] : undefined;
  const missing = useSelect((now) => missingDrawings(now, { board: jid }));
  const isOnline = useSelect(hasConnection);
  return (
    <>
      <ImagePage key={key} jid={jid} {...page} onOutcome={(next) => setLast([key, next])} />
      {children}
      {outcome === 'shown' ? (
        <MapChipRow style={BELOW_TITLE}>
          <DrawingsChip missing={missing} />
        </MapChipRow>
      ) : (
        <View style={cover} pointerEvents="box-none">
          <Progress failed={!isOnline} broken={isOnline && outcome === 'refused'} onRetry={() => setTries(tries + 1)} />
        </View>
      )}
    </>
  );
};
