import type { Position } from '../../data/drawings/pageContract';
import type { ToolbarModule } from './modules';
import { setActiveTool, TOOL_TYPE, type Toolbar } from './toolbar';

type Pick = { tool: string; then: (place: Position, resolution?: number) => void };

export type AskingState = {
  /** Waits for a tap on the map. */
  picking?: Pick;
  /** Waits for the map to say how near it is. */
  measuring?: (resolution: number) => void;
};

/** Asks for a point on the map. Whoever takes another tool does not pick any more. */
export const pickPoint = (toolbar: Toolbar, purpose: 'deadReckon' | 'home', then: Pick['then']) => {
  const tool = `${TOOL_TYPE.COORD}.${purpose}`;
  setActiveTool(toolbar, tool);
  toolbar.set({ picking: { tool, then } });
};

/** Asks how near the map is. A newer question takes the place of an older one. */
export const askResolution = (toolbar: Toolbar, then: (resolution: number) => void) => {
  toolbar.set({ measuring: then });
  toolbar.call('getResolution');
};

export const asking: ToolbarModule = {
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
