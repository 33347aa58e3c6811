package app.quelmira.background

import android.content.Context
import android.content.Intent
import android.media.AudioAttributes
import android.media.AudioManager
import android.media.MediaPlayer
import androidx.core.content.ContextCompat
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class BackgroundModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private var alarm: MediaPlayer? = null

  private fun stopAlarm() {
    alarm?.release()
    alarm = null
  }

  override fun definition() = ModuleDefinition {
    Name("Background")

    // The system refuses while the app is out of sight.
    Function("start") { title: String, text: String ->
      val intent = Intent(context, BackgroundService::class.java).putExtra("title", title).putExtra("text", text)
      ContextCompat.startForegroundService(context, intent)
    }

    Function("stop") {
      context.stopService(Intent(context, BackgroundService::class.java))
    }

    // Only while the app is seen; what is given up can be given up at any time.
    Function("record") { microphone: Boolean, camera: Boolean ->
      BackgroundService.record(context, microphone, camera)
    }

    // After a crash the system begins the service of the positions anew, and its library does not know it then.
    Function("stopPositions") {
      context.stopService(Intent().setClassName(context, "expo.modules.location.services.LocationTaskService"))
    }

    Function("startAlarm") {
      stopAlarm()
      val attributes = AudioAttributes.Builder()
        .setUsage(AudioAttributes.USAGE_ALARM)
        .setContentType(AudioAttributes.CONTENT_TYPE_SONIFICATION)
        .build()
      alarm = MediaPlayer.create(context, R.raw.alarm, attributes, AudioManager.AUDIO_SESSION_ID_GENERATE)
      alarm?.isLooping = true
      alarm?.start()
    }

    Function("stopAlarm") {
      stopAlarm()
    }

    // The interface starts anew, and signs in again by itself.
    OnDestroy {
      stopAlarm()
      appContext.reactContext?.let { it.stopService(Intent(it, BackgroundService::class.java)) }
    }
  }
}
