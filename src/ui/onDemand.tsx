import { createElement, useLayoutEffect, useSyncExternalStore, type ComponentType } from 'react';
import { pauseAfter } from '../core/numbers';
import { onReturn } from '../net/question';
import { CrashReporter } from '../platform/crash';
import { whenIdle } from '../platform/idle';
import { isOutdated } from '../platform/release';
import { createListeners } from '../platform/subscription';
import { UtilsModule } from '../platform/utils';
import { Boundary } from './Boundary';

/** Imports a component. In a browser its file comes over the network, and may fail to. */
export type Load<Props> = () => Promise<ComponentType<Props>>;

/** What stands in for a component until it is there. It gets the properties that are meant for the component. */
export type StandIn = ComponentType<{
  /** Its file did not come. */
  failed: boolean;
  /** Nor will it: the server has a newer version by now, and another try begins with that. */
  outdated?: boolean;
  /** It is there, but could not be drawn. */
  broken?: boolean;
  onRetry: () => void;
  properties: any;
}>;

/** `fetch` tells whether the component is there; after a failure the next call asks for it again. */
export type Part<Props> = ComponentType<Props> & { fetch: () => Promise<boolean> };

type Needed = Pick<Part<any>, 'fetch'>;
const parts = new Set<Needed>();
/** Nothing stands in for these, since a screen is of use without them too. */
const details = new Set<Needed>();

const Nothing = () => null;

/** A component that is imported when it is first drawn, or before that in an idle moment; one that `isPatient` waits for that. */
export const onDemand = <Props extends object>(load: Load<Props>, Waiting: StandIn = Nothing, isPatient = false): Part<Props> => {
  type Progress = { component?: ComponentType<Props>; failed: boolean; outdated?: boolean };
  let progress: Progress = { failed: false };
  let request: Promise<boolean> | undefined;
  const changed = createListeners<void>();
  const subscribe = (listener: () => void) => changed.add(listener).remove;
  const change = (next: Progress) => {
    progress = next;
    changed.emit();
  };

  const start = async () => {
    if (progress.failed) change({ failed: false });
    try {
      change({ component: await load(), failed: false });
      return true;
    } catch (error) {
      CrashReporter.report(error);
      const outdated = await isOutdated();
      request = undefined;
      change({ failed: true, outdated });
      return false;
    }
  };
  const fetch = () => (request ??= start());

  /** Asks as often as it is shown anew, and whenever there is a network again. */
  const Fetching = ({ properties, ...how }: { failed: boolean; outdated?: boolean; properties: Props }) => {
    // Before the page is painted: what is already there shows no sign of waiting.
    useLayoutEffect(() => {
      if (isPatient) return;
      void fetch();
      return onReturn(fetch);
    }, []);
    return <Waiting {...how} onRetry={how.outdated ? UtilsModule.recreateUI : fetch} properties={properties} />;
  };
  const Shown = (properties: Props) => {
    const { component, ...how } = useSyncExternalStore(subscribe, () => progress);
    if (!component) return <Fetching {...how} properties={properties} />;
    return (
      <Boundary instead={(again) => <Waiting failed={false} broken onRetry={again} properties={properties} />}>
        {createElement(component, properties)}
      </Boundary>
    );
  };
  const part = Object.assign(Shown, { fetch });
  (Waiting === Nothing ? details : parts).add(part);
  return part;
};

/** The same for what is no component: it comes after all screens. */
export const alsoOnDemand = (load: () => Promise<unknown>) => {
  const fetch = async () => {
    try {
      await load();
      return true;
    } catch (error) {
      CrashReporter.report(error);
      return false;
    }
  };
  details.add({ fetch });
};

/** Fetches everything that is registered, one after another; tells whether all of it is there. */
export const fetchParts = async (pause: () => Promise<void> = async () => {}) => {
  const there = new Set<Needed>();
  // What has come may bring further parts.
  const next = () => [...parts, ...details].find((part) => !there.has(part));
  for (let part = next(); part; part = next()) {
    await pause();
    if (!(await part.fetch())) return false;
    there.add(part);
  }
  return true;
};

/** Somebody may drive into a tunnel: what no screen has asked for yet comes while there is nothing else to do. */
export const fetchPartsWhenIdle = async (tries = 1) => {
  if ((await fetchParts(whenIdle)) || (await isOutdated())) return;
  const again = () => {
    clearTimeout(timer);
    stop();
    void fetchPartsWhenIdle(tries + 1);
  };
  const timer = setTimeout(again, pauseAfter(tries));
  const stop = onReturn(again);
};
