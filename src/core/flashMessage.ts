export { showToast as flashMessage } from '../platform/toast';
