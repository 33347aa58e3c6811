import { useEffect, useRef, useState } from 'react';
import { useSelect } from '../../store/hooks';
import { trackedResource } from './people';
import { createToolbar, resetTool, type Toolbar, type ToolbarHost } from './toolbar';

/** The toolbar of a screen. It stays when another whiteboard comes into the screen, with empty hands. */
export const useToolbar = (host: ToolbarHost): Toolbar => {
  const [toolbar] = useState(() => createToolbar(host));
  const { jid } = host;
  const shown = useRef(jid);
  useEffect(() => {
    if (jid === shown.current) return;
    shown.current = jid;
    toolbar.moveTo(host);
    toolbar.set({ steps: [] });
    resetTool(toolbar);
  });

  useEffect(() => {
    toolbar.setOpen(true);
    return () => toolbar.setOpen(false);
  }, [toolbar]);

  const tracked = useSelect((now) => trackedResource(toolbar, now));
  useEffect(() => {
    // Nobody walks on an image.
    if (toolbar.host().type === 'map') toolbar.call('trackResource', tracked || null);
  }, [tracked, toolbar]);
  return toolbar;
};
