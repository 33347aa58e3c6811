import { goBack, setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { dispatch, state } from '../store/access';
import { toChat, useDestination } from './destination';
import { defaultName } from './names';
import { Upload, type Submission, type UploadProperties } from './Upload';

type Properties = Omit<UploadProperties, 'onSubmit' | 'onClose'> & { onRequestClose?: () => void };

/** Brings a file of the device into a folder or to a conversation: a screen of its own, or part of the one that has the file already. */
export const UploadFile = ({ onRequestClose, ...form }: Properties) => {
  const { query, node, containerType, recipient, broadcast, queue, handBack } = useDestination(form);

  const submit = ({ fileName, fileExtension, uri, size, contentType, isTempFile, ...geotag }: Submission) => {
    const name = fileName || defaultName(state(), fileExtension);
    const file = { name, uri, size, type: query.qmobjectUploadType ?? contentType };
    if (handBack) return handBack(file);
    if (recipient) {
      if (form.textTab) onRequestClose?.();
      toChat(recipient, broadcast);
    } else dispatch(setRoute(routeTo(containerType === 'archive' ? ROUTES.archive : ROUTES.files, [node])));
    queue(geotag, { file, isTempFile });
  };

  return <Upload {...form} recipient={recipient} broadcast={broadcast} onSubmit={submit} onClose={onRequestClose ?? goBack} />;
};

/** The same as a screen: the route says everything. */
export const UploadScreen = () => <UploadFile />;
