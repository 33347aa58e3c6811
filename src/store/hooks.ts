import { useSelector } from 'react-redux';
import type { State } from '../data/reducers';

/** Subscribe to what the screen shows, not to whole slices. */
export const useSelect = useSelector.withTypes<State>();
