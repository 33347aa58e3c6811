package app.quelmira.background

import android.app.PendingIntent
import android.content.Intent
import androidx.core.app.NotificationChannelCompat
import androidx.core.app.NotificationCompat
import androidx.core.app.NotificationManagerCompat
import com.facebook.react.HeadlessJsTaskService
import com.facebook.react.bridge.Arguments
import com.facebook.react.jstasks.HeadlessJsTaskConfig

/**
 * Keeps the app at work while it is out of sight: the system lets it run for as long as this service shows its notification, and React
 * Native lets timers run for as long as there is a task.
 */
class BackgroundService : HeadlessJsTaskService() {
  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    showNotification(intent?.getStringExtra("title"), intent?.getStringExtra("text"))
    super.onStartCommand(intent, flags, startId)
    // Started anew by the system after a crash, the app would be signed out, and this would say that it runs.
    return START_NOT_STICKY
  }

  override fun getTaskConfig(intent: Intent?) = HeadlessJsTaskConfig("QMServiceJS", Arguments.createMap(), 0, true)

  private fun showNotification(title: String?, text: String?) {
    val channel = NotificationChannelCompat.Builder(CHANNEL, NotificationManagerCompat.IMPORTANCE_LOW).setName(title).build()
    NotificationManagerCompat.from(this).createNotificationChannel(channel)
    val opensApp = packageManager.getLaunchIntentForPackage(packageName)?.let {
      PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE)
    }
    val notification = NotificationCompat.Builder(this, CHANNEL)
      .setContentTitle(title)
      .setContentText(text)
      .setSmallIcon(R.drawable.ic_notification)
      .setContentIntent(opensApp)
      .setCategory(NotificationCompat.CATEGORY_SERVICE)
      .setOngoing(true)
      .build()
    startForeground(NOTIFICATION, notification)
  }

  private companion object {
    const val CHANNEL = "background"
    const val NOTIFICATION = 4711
  }
}
