import { flashMessage } from '../core/flashMessage';
import { ownerOf, queueNewFile } from '../data/transfers/newFile';
import { goBack, setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { i18n } from '../i18n';
import { dispatch, state } from '../store/access';
import { toChat, useDestination } from './destination';
import { defaultName } from './names';
import { Upload, type Submission, type UploadProperties } from './Upload';

type Properties = Omit<UploadProperties, 'onSubmit' | 'onClose'> & { onRequestClose?: () => void };

/** Brings a file of the device into a folder or to a conversation: a screen of its own, or part of the one that has the file already. */
export const UploadFile = ({ onRequestClose, ...form }: Properties) => {
  const { query, node, containerType, recipient, broadcast } = useDestination(form);

  const submit = ({ fileName, fileExtension, uri, size, contentType, coords, mappable, isTempFile }: Submission) => {
    const name = fileName || defaultName(state(), fileExtension);
    const type = query.qmobjectUploadType ?? contentType;
    const setJid = ownerOf(node);
    if (recipient) {
      if (form.textTab) onRequestClose?.();
      toChat(recipient, broadcast);
    } else dispatch(setRoute(routeTo(containerType === 'archive' ? ROUTES.archive : ROUTES.files, [node])));
    flashMessage(i18n.t('mobile:queuingUpload'));
    queueNewFile({
      file: { name, uri, size, type },
      coords: coords ? { ...coords, mappable } : undefined,
      ...{ setJid, containerType, parentNode: node, isTempFile, recipient },
    });
  };

  return <Upload {...form} recipient={recipient} broadcast={broadcast} onSubmit={submit} onClose={onRequestClose ?? goBack} />;
};

/** The same as a screen: the route says everything. */
export const UploadScreen = () => <UploadFile />;
