import { sameLogin } from '../../core/loginNumber';
import { SerialExecutor } from '../../core/serialExecutor';
import { RunnableTask } from '../../core/task';
import { i18n } from '../../i18n';
import { createFollower } from '../../net/question';
import { dispatch, type Thunk } from '../../store/access';
import { getFeatureLayer } from '../files/requests';
import { failureText } from '../transfers/failure';
import { notice } from '../view/notice';
import type { FeatureLayer } from './slices';

/** One layer at a time: they can be large. */
const executor = new SerialExecutor((task) => task.start());

const update = (id: string, data: unknown, style: unknown, type: string) => {
  const payload: FeatureLayer & { id: string } = { id, type, data, style };
  return { type: 'FEATURE_LAYER_UPDATE' as const, payload };
};

const load =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    const { body } = await getFeatureLayer(jid);
    dispatch(update(body.jid, body.geojson_data, body.style_options, body.original_file_format));
  };

const follow = createFollower(([jid]) => {
  const isSameLogin = sameLogin();
  const task = new RunnableTask(async () => isSameLogin() && dispatch(load(jid)));
  executor.execute(task);
  return task.completion();
});

/** Loads the drawings of layer objects; one that the server refuses stays as it was. */
const fetch =
  (layers: string | string[]): Thunk<Promise<void>> =>
  async () =>
    void (await Promise.allSettled([layers].flat().map((jid) => follow([jid]))));

/** One that somebody wants to see. It may still be on its way, or be refused: here it matters why it does not come. */
const want =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isThere = () => !!getState().featureLayers[jid]?.data;
    if (isThere()) return;
    const tell = (text: string) => dispatch(notice(`${getState().objects.get(jid)?.name}: ${text}`));
    tell(i18n.t('common:actions:loading'));
    const task = new RunnableTask(async () => isThere() || dispatch(load(jid)));
    executor.execute(task);
    await task.completion().catch((error) => tell(failureText(error)));
  };

export const FeatureLayerActions = { fetch, want, update };
