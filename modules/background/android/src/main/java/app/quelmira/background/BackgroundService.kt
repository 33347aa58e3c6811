package app.quelmira.background

import android.Manifest.permission.CAMERA
import android.Manifest.permission.RECORD_AUDIO
import android.app.Notification
import android.app.PendingIntent
import android.content.Context
import android.content.Intent
import android.content.pm.PackageManager.PERMISSION_GRANTED
import android.content.pm.ServiceInfo
import androidx.core.app.NotificationChannelCompat
import androidx.core.app.NotificationCompat
import androidx.core.app.NotificationManagerCompat
import androidx.core.app.ServiceCompat
import androidx.core.content.ContextCompat
import com.facebook.react.HeadlessJsTaskService
import com.facebook.react.bridge.Arguments
import com.facebook.react.jstasks.HeadlessJsTaskConfig

/**
 * Keeps the app at work while it is out of sight: the system lets it run for as long as this service shows its notification, and React
 * Native lets timers run for as long as there is a task.
 */
class BackgroundService : HeadlessJsTaskService() {
  private var notification: Notification? = null

  override fun onCreate() {
    super.onCreate()
    running = this
  }

  override fun onDestroy() {
    running = null
    super.onDestroy()
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    notification = createNotification(intent?.getStringExtra("title"), intent?.getStringExtra("text"))
    comeForward()
    super.onStartCommand(intent, flags, startId)
    // Started anew by the system after a crash, the app would be signed out, and this would say that it runs.
    return START_NOT_STICKY
  }

  override fun getTaskConfig(intent: Intent?) = HeadlessJsTaskConfig("QMServiceJS", Arguments.createMap(), 0, true)

  // Without the types the system takes all that the manifest has, and ends an app that lacks the permission for one of them.
  private fun comeForward() {
    notification?.let { ServiceCompat.startForeground(this, NOTIFICATION, it, ServiceInfo.FOREGROUND_SERVICE_TYPE_SPECIAL_USE or recording) }
  }

  private fun createNotification(title: String?, text: String?): Notification {
    val channel = NotificationChannelCompat.Builder(CHANNEL, NotificationManagerCompat.IMPORTANCE_LOW).setName(title).build()
    NotificationManagerCompat.from(this).createNotificationChannel(channel)
    val opensApp = packageManager.getLaunchIntentForPackage(packageName)?.let {
      PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE)
    }
    return NotificationCompat.Builder(this, CHANNEL)
      .setContentTitle(title)
      .setContentText(text)
      .setSmallIcon(R.drawable.ic_notification)
      .setContentIntent(opensApp)
      .setCategory(NotificationCompat.CATEGORY_SERVICE)
      .setOngoing(true)
      .build()
  }

  companion object {
    private const val CHANNEL = "background"
    private const val NOTIFICATION = 4711

    private var running: BackgroundService? = null
    private var recording = 0

    /** The system leaves the microphone and the camera to an app that is out of sight only when its service has named them before. */
    fun record(context: Context, microphone: Boolean, camera: Boolean) {
      fun typeOf(isUsed: Boolean, permission: String, type: Int) =
        if (isUsed && ContextCompat.checkSelfPermission(context, permission) == PERMISSION_GRANTED) type else 0
      recording = typeOf(microphone, RECORD_AUDIO, ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE) or
        typeOf(camera, CAMERA, ServiceInfo.FOREGROUND_SERVICE_TYPE_CAMERA)
      running?.comeForward()
    }
  }
}
