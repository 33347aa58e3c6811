import { useState } from 'react';
import { useAuth } from '../session/AuthProvider';
import { LoginForm } from './LoginForm';
import { QrScannerScreen, ResetPassword } from './laterPages';
import { Page } from './Page';
import { Reauthorization } from './Reauthorization';

/** The way in: a form for whoever is new, one button for whoever comes back. */
export const Login = () => {
  const [mode, setMode] = useState<'login' | 'reset-password' | 'qr-scanner'>('login');
  const { authenticationState, isRestoring } = useAuth();
  const showForm = () => setMode('login');

  // Nobody is to begin to type into a form that goes.
  if (isRestoring) return <Page />;
  if (authenticationState && !(authenticationState instanceof Error)) return <Reauthorization />;
  if (mode === 'qr-scanner') return <QrScannerScreen onBack={showForm} />;
  if (mode === 'reset-password') return <ResetPassword onBack={showForm} />;
  return <LoginForm onResetPassword={() => setMode('reset-password')} onQrScan={() => setMode('qr-scanner')} />;
};
