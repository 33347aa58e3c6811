import { useEffect, useRef, useState } from 'react';
import { state } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { trackedResource } from './people';
import { createToolbar, resetTool, type Step, type Toolbar, type ToolbarHost } from './toolbar';

/**
 * Chosen workspace → whiteboard → what takes its last changes back. So a glance at another tab costs nobody a drawing, and with another
 * workspace or a log-out it goes.
 */
const kept = new WeakMap<readonly string[], Map<string, Step[]>>();
const keptSteps = () => {
  const { activeGroups } = state();
  const steps = kept.get(activeGroups) ?? new Map<string, Step[]>();
  kept.set(activeGroups, steps);
  return steps;
};

const open = (host: ToolbarHost) => {
  const toolbar = createToolbar(host);
  toolbar.set({ steps: keptSteps().get(host.jid) ?? [] });
  return toolbar;
};
const close = (toolbar: Toolbar) => {
  keptSteps().set(toolbar.host().jid, toolbar.state().steps);
  toolbar.setOpen(false);
};

/** The toolbar of a screen. It stays when another whiteboard comes into the screen, with empty hands. */
export const useToolbar = (host: ToolbarHost): Toolbar => {
  const [toolbar] = useState(() => open(host));
  const { jid } = host;
  const shown = useRef(jid);
  useEffect(() => {
    if (jid === shown.current) return;
    shown.current = jid;
    keptSteps().set(toolbar.host().jid, toolbar.state().steps);
    toolbar.moveTo(host);
    toolbar.set({ steps: keptSteps().get(jid) ?? [] });
    resetTool(toolbar);
  });

  useEffect(() => {
    toolbar.setOpen(true);
    return () => close(toolbar);
  }, [toolbar]);

  const tracked = useSelect((now) => trackedResource(toolbar, now));
  useEffect(() => {
    // Nobody walks on an image.
    if (toolbar.host().type === 'map') toolbar.call('trackResource', tracked || null);
  }, [tracked, toolbar]);
  return toolbar;
};
