import { useTranslation } from 'react-i18next';
import { getDisplayName } from '../../core/jid';
import type { Position } from '../../data/drawings/pageContract';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { useSelect } from '../../store/hooks';
import { Bar, ToolMark } from '../bars/Bar';
import { CoordHeader } from '../bars/toolHeaders';
import type { ToolbarModule } from './modules';
import { setActiveTool, TOOL_TYPE, useToolbarState, type Toolbar } from './toolbar';

type Pick = { tool: string; then: (place: Position, resolution?: number) => void };

export type AskingState = {
  /** Waits for a tap on the map. */
  picking?: Pick;
  /** Waits for the map to say how near it is. */
  measuring?: (resolution: number) => void;
};

type Purpose = 'deadReckon' | 'home';
const toolFor = (purpose: Purpose) => `${TOOL_TYPE.COORD}.${purpose}`;

/** Asks for a point on the map. Whoever takes another tool does not pick any more. */
export const pickPoint = (toolbar: Toolbar, purpose: Purpose, then: Pick['then']) => {
  const tool = toolFor(purpose);
  setActiveTool(toolbar, tool);
  toolbar.set({ picking: { tool, then } });
};

/** Asks how near the map is. A newer question takes the place of an older one. */
export const askResolution = (toolbar: Toolbar, then: (resolution: number) => void) => {
  toolbar.set({ measuring: then });
  toolbar.call('getResolution');
};

/** Says what the tap is for: a home counts for everybody. */
const PickBar = ({ toolbar }: { toolbar: Toolbar }) => {
  const { t } = useTranslation();
  const { currentTool } = useToolbarState(toolbar);
  const name = useSelect((now) => getDisplayName(activeWorkspace(now) ?? {}));
  const purposes: Record<string, string | undefined> = {
    [toolFor('home')]: t('wb:selectHomeLocation', { name }),
    [toolFor('deadReckon')]: t('mobile:deadReckonMyLoc'),
  };
  const text = purposes[currentTool];
  if (!text) return <CoordHeader />;
  return (
    <Bar>
      <ToolMark glyph="map-marker" name={text} />
    </Bar>
  );
};

export const asking: ToolbarModule = {
  bars: { [TOOL_TYPE.COORD]: PickBar },
  events: {
    handleCoordinates: (toolbar, place?: Position, resolution?: number) => {
      const { picking, currentTool } = toolbar.state();
      toolbar.set({ picking: undefined });
      if (place && picking?.tool === currentTool) picking.then(place, resolution);
    },
    handleResolution: (toolbar, resolution: number) => {
      const { measuring } = toolbar.state();
      toolbar.set({ measuring: undefined });
      measuring?.(resolution);
    },
  },
};
