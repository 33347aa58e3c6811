import { ROUTES } from '../data/view/route';
import { registerScreen } from '../ui/screens';
import { Chat } from './Chat';

registerScreen(ROUTES.chat, Chat);
