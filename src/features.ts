/** Every feature folder registers its screens and handlers here. */
import './shell/register';
import './settings/register';
import './signin/register';
import './groups/register';
import './chat/register';
import './rosters/register';
import './teams/register';
import './files/register';
import './reports/register';
import './map/register';
import './camera/register';
import './video/register';
