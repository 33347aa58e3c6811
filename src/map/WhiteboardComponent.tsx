import { useEffect, useImperativeHandle, useState, type Ref } from 'react';
import { noop } from '../core/utils';
import type { PresentationConfig } from '../data/drawings/mapPresentation';
import { getCachedWhiteboard, getImage } from '../data/files/imageCache';
import { untilAnswered } from '../net/question';
import { state } from '../store/access';
import { useSelect } from '../store/hooks';
import { pageGlobals } from './globals';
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

type Properties = { ref?: Ref<WhiteboardHandle>; jid: string; callBack: PageEvents };

/** An image with what people have drawn on it. Give it the JID as its key: another image needs a page of its own. */
export const WhiteboardComponent = ({ ref, jid, callBack }: Properties) => {
  // Nobody walks on an image, but the rest of the app goes on showing who is where.
  const wanted = useSelect(
    ({ activeGroups: [workspace] }) => workspace && JSON.stringify({ presence: [workspace], location: [workspace] }),
  );
  const { page, run, receive, addIconData } = usePageLink({ board: jid }, [jid], wanted, callBack);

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
    ).then((image) => isShown && run(pageCall('setImageData', image)), noop);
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
