/** Every feature folder registers its screens and handlers here. */
import './settings/register';
