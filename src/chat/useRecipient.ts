import { useCallback, useEffect, useState } from 'react';
import { isIncidentJid } from '../core/jid';
import { activeGroupFilters } from '../data/sets/workspaceSelectors';
import { state } from '../store/access';
import { useSelect } from '../store/hooks';
import { initialRecipient, isShown, recipientOptions, routeRecipient, type Recipient } from './recipients';

/** To whom one writes. It is somebody else as soon as the workspace does not speak to them any more. */
export const useRecipient = () => {
  const [recipient, setRecipient] = useState(() => routeRecipient(state()) ?? initialRecipient(state()));
  const filter = useSelect(activeGroupFilters);
  const isValid = useSelect((current) => isShown(current, recipient.jid));
  useEffect(() => {
    if (isValid) return;
    const first = recipientOptions(state()).find((option) => option.recipient)?.recipient;
    // eslint-disable-next-line react-hooks/set-state-in-effect
    if (first) setRecipient(first);
  }, [isValid, filter]);

  /** A whole incident is spoken to by broadcasts alone. */
  const choose = useCallback((next: Recipient) => {
    if (!isIncidentJid(next.jid) || next.broadcast) setRecipient(next);
  }, []);
  return [recipient, choose] as const;
};
